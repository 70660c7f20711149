#pragma once

#include "artpack/plan.hpp"

#include <atomic>
#include <iosfwd>
#include <span>
#include <string>
#include <vector>

// One sheet that has to be drawn. Threads draw its sources in any order, and whoever finishes the last one
// packs them and puts textures and index into the cache, as the folder <cache>/<key>.
class SheetWork
{
public:
    SheetWork(const Sheet& sheet, std::string key);

    void draw(std::size_t source, const std::filesystem::path& cache);

private:
    void store(const std::filesystem::path& cache);
    void storePages(const std::filesystem::path& folder, const std::string& name, std::span<Picture> pictures,
                    std::ostream& index) const;

    const Sheet& sheet_;
    std::string key_;
    std::vector<std::vector<Picture>> drawn_;
    std::atomic<std::size_t> left_;
};
