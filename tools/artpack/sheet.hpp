#pragma once

#include "artpack/plan.hpp"

#include <string>

// Draws and packs a sheet, and puts its textures and index into the cache, as the folder <cache>/<key>.
void drawSheet(const Sheet& sheet, const std::string& key, const std::filesystem::path& cache);
