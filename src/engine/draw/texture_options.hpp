// What a game decides about all pictures at once, between two scenes.
#pragma once

#include <string>
#include <vector>

// Sheets whose names begin with one of these take 16 bits a pixel on the card instead of 32.
void reduceSheets(std::vector<std::string> beginnings);

// Their files have changed: all pictures are looked up anew. Whoever still holds one keeps the old one.
void forgetPictures();
