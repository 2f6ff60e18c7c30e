#pragma once

#include <string>

// Keeps a picture of the game so often, to look through a run afterwards. Each is numbered by its time and named by
// what it shows: "00041-Story-Monday-Yard_Sign" in a cut-scene, "00057-Map-Monday", "00063-Game-2", "00001-Home".
class PictureSeries {
public:
    // Only pictures whose name contains the word are drawn.
    PictureSeries(std::string folder, double every, std::string word);

    void BeforeFrame();

private:
    std::string folder;
    double every;
    std::string word;
    int last = 0;
};
