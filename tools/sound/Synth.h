#pragma once

#include <nlohmann/json_fwd.hpp>
#include <vector>

namespace Sound {

constexpr int Rate = 44100;

struct Samples {
    std::vector<float> left, right;
};

// Renders a recipe; "voices" are the instruments that its layers can name. The same recipe gives the same samples.
// A variant is so many half tones higher, and its noises differ.
// What is wrong with a recipe is thrown as std::runtime_error or as an error of the JSON library.
Samples Render(const nlohmann::json& recipe, const nlohmann::json& voices, double variant = 0);

// As ITU-R BS.1770 weighs it, in LUFS: the whole sound, or its loudest stretch of so many seconds.
double Loudness(const Samples& samples, double stretch);

}  // namespace Sound
