#pragma once

#include <nlohmann/json_fwd.hpp>
#include <vector>

namespace Sound {

struct Note {
    double time = 0, length = 0;  // seconds
    double key = 60;              // half tones; 60 is the middle C, 69 the A of 440 Hz
    double strength = 1;
};

// The notes of a layer, and how long the whole piece lasts. Wrong notes, chords and lengths throw std::runtime_error.
std::vector<Note> ReadNotes(const nlohmann::json& song, const nlohmann::json& layer);
double SongLength(const nlohmann::json& song);

}  // namespace Sound
