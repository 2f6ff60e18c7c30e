/*
 * Checks the sound tools by measuring and calculating, without stored recordings. Render turns a
 * recipe of layers into samples, whose pitch, length and loudness are examined. ReadNotes shows
 * the step before that, in which a song's chords and patterns become notes with a time, a key and
 * a strength.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <fstream>
#include <nlohmann/json.hpp>

#include "sound/Score.h"
#include "sound/Synth.h"

using namespace Sound;
using nlohmann::json;

namespace {

// How much of a frequency is in the sound.
double Strength(const std::vector<float>& samples, double frequency) {
    // Compares the sound with a cosine and a sine of the frequency, one step of a Fourier
    // transform. Taking both makes the result independent of the phase. It isn't divided by the
    // length, so only values from the same samples can be compared.
    double real = 0, imaginary = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        const double angle = 2 * M_PI * frequency * double(i) / Rate;
        real += samples[i] * std::cos(angle);
        imaginary += samples[i] * std::sin(angle);
    }
    return std::hypot(real, imaginary);
}

}  // namespace

TEST(Sound, InstrumentsAreInTune) {
    // The path is relative, so the tests have to be started in the folder that holds assets.
    const json voices = json::parse(std::ifstream("assets/Sounds/Voices.json"));
    const std::pair<const char*, double> notes[] = {{"A2", 110}, {"A4", 440}, {"E5", 659.26}};
    for (const char* voice : {"guitar", "ukulele", "harp", "bass", "pizzicato", "marimba", "celesta"})
        for (const auto& [note, frequency] : notes) {
            const Samples samples = Render({{"reverb", 0}, {"layers", {{{"voice", voice}, {"notes", note}}}}}, voices);
            double best = 0, cents = 0;
            // Tries frequencies around the right one in steps of 2 cents, of which an octave has
            // 1200. For A4 the range of 40 cents reaches up to about 450 Hz, and the strongest may
            // be 6 cents off, about 1.5 Hz.
            for (int offset = -40; offset <= 40; offset += 2)
                if (const double here = Strength(samples.left, frequency * std::pow(2, offset / 1200.0)); here > best)
                    best = here, cents = offset;
            EXPECT_LE(std::abs(cents), 6) << voice << " plays " << note << " wrong by cents";
        }
}

TEST(Sound, ALoopGoesOnWithoutAGapOrAClick) {
    const json recipe = json::parse(R"({"loop": true, "tempo": 120, "chords": "C F", "reverb": 0.3, "layers": [
        {"partials": [[1, 1, 2]], "pattern": "1 2 3 4", "low": "C3"}]})");
    const Samples samples = Render(recipe, json::object());
    // Two chords of four beats at 120 beats a minute last 4 seconds. The ringing of the last notes
    // must not make the loop longer.
    ASSERT_EQ(samples.left.size(), size_t(4 * Rate));
    float largestStep = 0, largest = 0;
    for (size_t i = 1; i < samples.left.size(); ++i) {
        largestStep = std::max(largestStep, std::abs(samples.left[i] - samples.left[i - 1]));
        largest = std::max(largest, std::abs(samples.left[i]));
    }
    // The step from the last sample back to the first may not be larger than those within the
    // sound, or the seam would click.
    EXPECT_LT(std::abs(samples.left.front() - samples.left.back()), largestStep);
    EXPECT_GT(std::abs(*std::max_element(samples.left.begin(), samples.left.begin() + 200)), largest * 0.02)
        << "the last notes don't ring on over the first";
    EXPECT_LE(largest, 0.85);
    // The same recipe must give the same samples again.
    EXPECT_EQ(Render(recipe, json::object()).left, samples.left);
}

TEST(Sound, NotesFollowTheChordsOfTheirSection) {
    const json song = json::parse(R"({"tempo": 60, "form": "A B A", "chords": {"A": "C:2 Am/E:2", "B": "F:1"}})");
    auto keys = [&](const char* layer) {
        std::vector<std::pair<double, double>> result;
        for (const Note& note : ReadNotes(song, json::parse(layer))) result.emplace_back(note.time, note.key);
        return result;
    };
    using Keys = std::vector<std::pair<double, double>>;
    // A lasts 2 + 2 beats and B one, so A B A has 9, at one second each.
    EXPECT_EQ(SongLength(song), 9);
    // In C the r is 60 and 2+3 are 64 and 67. In Am/E the r is the bass E, 64, and the notes from
    // C4 up are 60, 64 and 69, so 2+3 are 64 and 69. B has no pattern and is silent from 4 to 5.
    EXPECT_EQ(keys(R"({"pattern": {"A": "r 2+3"}, "low": "C4"})"), (Keys{{0, 60},
                                                                         {1, 64},
                                                                         {1, 67},
                                                                         {2, 64},
                                                                         {3, 64},
                                                                         {3, 69},
                                                                         {5, 60},
                                                                         {6, 64},
                                                                         {6, 67},
                                                                         {7, 64},
                                                                         {8, 64},
                                                                         {8, 69}}));
    EXPECT_EQ(keys(R"({"notes": {"B": "Bb3:0.5 F#4:0.5"}})"), (Keys{{4, 58}, {4.5, 66}}));
    // In turn: two beats in a section of one, a letter that is no note, a note without its octave,
    // and a pattern that counts from 0 instead of 1.
    for (const char* wrong :
         {R"({"notes": {"B": "C4:2"}})", R"({"notes": "H4"})", R"({"notes": "C"})", R"({"pattern": "0"})"})
        EXPECT_THROW(keys(wrong), std::exception) << wrong;
}

TEST(Sound, AMelodyLeansOnTheBeatOnLongNotesAndOnHighOnes) {
    const json song = json::parse(R"({"chords": "C C"})");
    auto strengths = [&](const char* layer) {
        std::vector<double> result;
        for (const Note& note : ReadNotes(song, json::parse(layer))) result.push_back(note.strength);
        return result;
    };
    // A note without a length lasts one beat, so each bar adds up to four. The tiny "loose"
    // switches the accents on but leaves next to no chance in them.
    const auto melody = strengths(R"({"notes": "C5 C5:0.5 C5:0.5 C5:2 | C5 C6 C5:2", "loose": 1e-6})");
    const double first = melody[0], second = melody[1], offBeat = melody[2], held = melody[3], high = melody[5];
    EXPECT_GT(first, held);
    EXPECT_GT(held, second);
    EXPECT_GT(second, offBeat);
    EXPECT_GT(high, held);
    // Without "loose" the strengths stay at 1, whatever the length and height of the notes.
    EXPECT_EQ(strengths(R"({"notes": "C5:4 E5:0.5 G5:3.5"})"), (std::vector<double>{1, 1, 1}));
}
