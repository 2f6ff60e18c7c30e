/*
 * Renders a recipe into stereo samples. Render lays each layer over its instrument, ReadVoice
 * checks the result, ReadNotes gives the notes, and Play adds them one by one to the layer's
 * samples. The layers are summed twice, dry and as what goes into the room; echo and reverb come
 * next, then the tail is wrapped for a loop or cut, and the gain follows from Loudness. That order
 * matters, as the tail must hold the echoes and the loudness must count everything. Chance starts
 * from seeds that depend on nothing but the variant, so the same input gives the same sound.
 */
#include "Synth.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <nlohmann/json.hpp>
#include <numbers>
#include <random>
#include <set>
#include <stdexcept>
#include <utility>

#include "Score.h"

using nlohmann::json;

namespace Sound {
namespace {

// Phases are counted in turns; this makes radians of them for the sine.
constexpr double Turn = 2 * std::numbers::pi;

// A value that runs from one figure to another, evenly for the ear, and stays there.
struct Sweep {
    double from = 0, to = 0, seconds = 0;
    // Equal times give equal ratios: from 200 to 800 Hz in one second it is at 400 after half of
    // it. With 0 seconds it is at the end at once, without a division. Neither figure may be 0
    // while it moves.
    double At(double time) const { return time >= seconds ? to : from * std::pow(to / from, time / seconds); }
};

struct Envelope {
    double attack = 0.005, decay = 0.3, sustain = 0, release = 0.05;
    double At(double time, double length) const {
        // Time stands still here once the note is let go, so the release fades from the level
        // reached then, even in the middle of the attack.
        const double held = std::min(time, length);
        // After the decay a hundredth of the way down to sustain is left, as exp(-4.6) is 0.01.
        double level = held < attack
                           ? held / attack
                           : sustain + (1 - sustain) * std::exp(-4.6 * (held - attack) / std::max(decay, 1e-4));
        if (time > length) level *= std::max(0.0, 1 - (time - length) / release);
        return level;
    }
};

struct Partial {
    // Ratio to the note's frequency, and the seconds in which a note of 261.6 Hz falls to a
    // thousandth.
    double ratio = 1, level = 1, seconds = 1;
};

enum class Wave { None, Sine, Triangle, Saw, Square, Noise };

// An instrument, with what a layer changes about it.
struct Voice {
    std::vector<Partial> partials;                            // a struck bar, bell or glass: sines that die away
    Wave wave = Wave::None;                                   // a held tone or noise, shaped by the envelope
    std::array<double, 3> fm{};                               // ratio, amount, seconds until a third of it is left
    std::array<double, 2> string{};                           // a plucked string: brightness 0 to 1, seconds
    std::array<double, 3> strike{};                           // the knock of mallet or finger: level, Hz, seconds
    std::array<double, 2> vibrato{};                          // Hz, half tones
    std::array<double, 3> bend{};                             // half tones at the start, at the end, seconds
    std::array<double, 3> lowpass{}, highpass{}, bandpass{};  // Hz at the start, at the end, seconds
    std::vector<std::array<double, 3>> formants;              // of a mouth: Hz at the start, at the end, level
    bool shaped = false;  // whether the envelope counts for partials and strings, too
    Envelope envelope;
    double detune = 0;  // a second voice beside the first, half tones away
    // Width sets successive notes left and right in turn; a reverb below 0 leaves the amount to
    // the recipe.
    double volume = 1, pan = 0, width = 0, reverb = -1;
};

template <size_t Count>
void Read(const json& source, const char* name, std::array<double, Count>& values) {
    const auto found = source.find(name);
    if (found == source.end()) return;
    // A bare number stands for a value that doesn't move: a lowpass of 800 becomes 800, 800, 0. In
    // arrays of another size it sets the first value and the rest keep theirs.
    if (found->is_number()) {
        values[0] = *found;
        if constexpr (Count == 3) values[1] = *found;
        return;
    }
    if (found->size() != Count)
        throw std::runtime_error(std::string(name) + " needs " + std::to_string(Count) + " numbers");
    values = found->get<std::array<double, Count>>();
}

// A misspelt member would else be passed over in silence.
void RefuseUnknown(const json& object, const std::set<std::string>& known) {
    for (const auto& [name, value] : object.items())
        if (!known.contains(name)) throw std::runtime_error("unknown member \"" + name + '"');
}

Voice ReadVoice(const json& source) {
    // The members of the score stand here too, because Render hands over instrument and layer as
    // one object.
    RefuseUnknown(source,
                  {"voice",    "notes",    "pattern",  "low",    "step",   "at",      "strum", "loose",   "strength",
                   "partials", "wave",     "fm",       "string", "strike", "vibrato", "bend",  "lowpass", "highpass",
                   "bandpass", "formants", "envelope", "detune", "volume", "pan",     "width", "reverb"});
    Voice voice;
    for (const json& partial : source.value("partials", json::array()))
        voice.partials.push_back({partial.at(0), partial.at(1), partial.at(2)});
    if (source.contains("wave")) {
        static const std::map<std::string, Wave> waves{{"sine", Wave::Sine},
                                                       {"triangle", Wave::Triangle},
                                                       {"saw", Wave::Saw},
                                                       {"square", Wave::Square},
                                                       {"noise", Wave::Noise}};
        const std::string name = source["wave"];
        if (!waves.contains(name)) throw std::runtime_error("unknown wave \"" + name + '"');
        voice.wave = waves.at(name);
    }
    Read(source, "fm", voice.fm);
    Read(source, "string", voice.string);
    Read(source, "strike", voice.strike);
    Read(source, "vibrato", voice.vibrato);
    Read(source, "bend", voice.bend);
    Read(source, "lowpass", voice.lowpass);
    Read(source, "highpass", voice.highpass);
    Read(source, "bandpass", voice.bandpass);
    voice.formants = source.value("formants", voice.formants);
    if (source.contains("envelope")) {
        std::array<double, 4> values{};
        Read(source, "envelope", values);
        // Attack and release are divided by later, so neither may be 0.
        voice.envelope = {std::max(values[0], 1e-3), values[1], values[2], std::max(values[3], 5e-3)};
        // Writing an envelope is also what makes it count for partials and strings.
        voice.shaped = true;
    }
    voice.detune = source.value("detune", 0.0);
    voice.volume = source.value("volume", 1.0);
    voice.pan = source.value("pan", 0.0);
    voice.width = source.value("width", 0.0);
    voice.reverb = source.value("reverb", -1.0);
    if (voice.partials.empty() && voice.wave == Wave::None && voice.string[1] == 0 && voice.strike[0] == 0)
        throw std::runtime_error("a layer makes no sound: it needs a voice, partials, a wave, a string or a strike");
    return voice;
}

// A filter whose frequency may move while it runs.
class Filter {
public:
    enum Kind { Low, High, Band };
    // Remembers the signal from call to call, so each signal needs a filter of its own, called
    // once for each sample in order. Kind just picks the output and may not be swapped for a
    // second call on the same sample.
    double Run(double input, double frequency, Kind kind, double resonance = 0.8) {
        // The tangent is costly and is worked out anew only when the frequency moves. The limit
        // keeps it below half the rate, where the tangent would grow without end.
        if (frequency != tuned) g = std::tan(std::numbers::pi * std::clamp(frequency, 20.0, Rate * 0.45) / Rate);
        tuned = frequency;
        const double k = 1 / resonance;
        // Solves the loop for this very sample instead of feeding back the last output, which
        // keeps it stable while the frequency moves.
        const double band = (first + g * (input - second)) / (1 + g * (g + k)), low = second + g * band;
        first = 2 * band - first;
        second = 2 * low - second;
        // The factor k brings the peak of the band back to 1, whatever the resonance.
        return kind == Low ? low : kind == Band ? band * k : input - k * band - low;
    }

private:
    double first = 0, second = 0;
    // No real frequency is -1, so the first call works out g.
    double tuned = -1, g = 0;
};

// Rounds the jumps of saw and square, which would else ring with tones that belong to no scale.
double Corner(double phase, double step) {
    // Differs from 0 just within one sample of the jump at phase 0. At the jump it is -1 from the
    // right and 1 from the left, so the saw, less this, passes through 0 on both sides.
    if (phase < step) return phase / step * (2 - phase / step) - 1;
    if (phase > 1 - step) return (phase - 1) / step * (2 + (phase - 1) / step) + 1;
    return 0;
}

double WaveAt(Wave wave, double phase, double step) {
    // Frequency modulation can push the phase below 0 or beyond 1; this brings it back into one
    // turn.
    phase -= std::floor(phase);
    switch (wave) {
        case Wave::Sine:
            return std::sin(Turn * phase);
        case Wave::Triangle:
            return 1 - 4 * std::abs(phase - 0.5);
        case Wave::Saw:
            return 2 * phase - 1 - Corner(phase, step);
        case Wave::Square: {
            // The square falls in the middle of its turn. Shifted by half a turn, that jump lies
            // at 0, where Corner rounds it with the opposite sign.
            const double half = phase + 0.5 - std::floor(phase + 0.5);
            return (phase < 0.5 ? 1 : -1) + Corner(phase, step) - Corner(half, step);
        }
        // Noise needs the random numbers and is made in Play.
        default:
            return 0;
    }
}

// A loop of noise that goes round in a delay line and loses its highs: that is how a string sounds.
std::vector<double> PluckString(double frequency, const Voice& voice, double strength, size_t count,
                                std::minstd_rand& random) {
    // A softer pluck is duller; at strength 1 the brightness counts in full.
    const double brightness = std::clamp(voice.string[0] * (0.7 + 0.3 * strength), 0.05, 1.0);
    const double period = Rate / frequency - 0.5;  // the averaging below delays by half a sample
    const size_t length = std::max<size_t>(2, size_t(period));
    // The line holds whole samples, and the allpass delays by the fraction that is missing, or the
    // string would be out of tune. A period of 100.25 gives length 100, rest 0.25 and a factor of
    // 0.75 / 1.25 = 0.6.
    const double rest = period - double(length), allpass = (1 - rest) / (1 + rest);
    // What is kept on each trip round the line, so that a thousandth is left at the end. At 220 Hz
    // and 2 seconds that is 440 trips with 10^(-3/440) = 0.984 each.
    const double loss = std::pow(10, -3 / (frequency * voice.string[1] * std::sqrt(220 / frequency)));

    std::vector<double> line(length), result(count);
    Filter soft;
    double mean = 0;
    for (int round = 0; round < 2; ++round)  // the second round hides where the filter began
        for (double& value : line) {
            if (round == 0) value = double(random()) / std::minstd_rand::max() * 2 - 1;
            value = soft.Run(value, 300 + 7000 * brightness * brightness, Filter::Low, 0.7);
        }
    // A constant offset would pass the averaging untouched and go round with the tone, so it is
    // taken out first.
    for (double value : line) mean += value / double(length);
    // Starts above 0, as it is divided by below.
    double loudest = 1e-9;
    for (double& value : line) loudest = std::max(loudest, std::abs(value -= mean));
    // Plucked a fifth along its length, where a hand plucks: that takes every fifth overtone away.
    const std::vector<double> plucked = line;
    // Reads from the copy, because the index wraps round to places in line that are already
    // overwritten.
    for (size_t i = 0; i < length; ++i)
        line[i] = (plucked[i] - 0.9 * plucked[(i + length / 5) % length]) / loudest * 0.6;

    double last = 0, lastIn = 0, lastOut = 0;
    for (size_t i = 0; i < count; ++i) {
        // Holds what was put in one trip ago. It is heard now, then replaced by its averaged and
        // weaker self for the next trip.
        double& slot = line[i % length];
        // Averaging neighbours weakens the highs most, and they lose more on each trip, so the
        // string grows duller as it rings.
        const double averaged = loss * 0.5 * (slot + last);
        last = slot;
        result[i] = slot;
        lastOut = allpass * (averaged - lastOut) + lastIn;
        lastIn = averaged;
        slot = lastOut;
    }
    return result;
}

// High bars and bells ring shorter than low ones, by this factor.
double RingingTime(double frequency) {
    // Four times the frequency rings half as long.
    return std::sqrt(261.6 / frequency);
}

// The partials of one note, sample by sample.
class Ringing {
public:
    // Picks the way to compute by whether the pitch moves. A steady partial can be stepped on
    // cheaply, while a bending one needs a sine for each sample.
    Ringing(const Voice& voice, const Note& note, double frequency) {
        const bool bends = voice.bend[2] > 0 || voice.vibrato[0] > 0;
        for (const Partial& partial : voice.partials) {
            const double level =
                partial.level * (partial.ratio > 1.5 ? note.strength : 1);  // a hard stroke is brighter
            const double angle = Turn * partial.ratio * frequency / Rate;
            // The factor for one sample; multiplied over the partial's whole time it comes to
            // exp(-6.9), a thousandth.
            const double rest = std::exp(-6.9 / (partial.seconds * RingingTime(frequency) * Rate));
            // Partials above 0.45 of the rate would fold back as wrong tones. Steady ones are left
            // out here for good, bending ones are tested in Next, as they may come down again.
            if (bends)
                bending.push_back({partial.ratio, level, rest});
            else if (angle <= Turn * 0.45)
                steady.push_back({level * std::sin(angle), 0, 2 * rest * std::cos(angle), rest * rest});
        }
    }

    // At this phase of the note itself, which moves on by so much with each sample.
    double Next(double phase, double step) {
        double value = 0;
        for (Steady& partial : steady) {
            value += partial.value;
            // A fading sine from two multiplications. The new value is worked out from the old two
            // before exchange stores it and hands the former value on to last.
            partial.last = std::exchange(partial.value, partial.turn * partial.value - partial.loss * partial.last);
        }
        for (Bending& partial : bending) {
            if (step * partial.ratio <= 0.45) value += partial.level * std::sin(Turn * phase * partial.ratio);
            // Fades also while the partial is too high to be heard, so that it comes back at the
            // right level.
            partial.level *= partial.rest;
        }
        return value;
    }

private:
    // Where nothing bends, the next value follows from the last two.
    struct Steady {
        // Turn is 2 * rest * cos(angle) and loss is rest squared; value starts at sin(angle) after
        // a last of 0.
        double value, last, turn, loss;
    };
    struct Bending {
        double ratio, level;
        double rest;  // of the level, after a sample
    };
    std::vector<Steady> steady;
    std::vector<Bending> bending;
};

// How long a note is computed, which also sets how far the samples reach. It errs on the long
// side, and Play fades the last samples.
double SecondsOf(const Voice& voice, const Note& note, double frequency) {
    // After twice its seconds the knock is down to exp(-8), about 0.0003.
    double seconds = voice.strike[2] * 2;
    for (const Partial& partial : voice.partials)
        seconds = std::max(seconds, partial.seconds * RingingTime(frequency) * 1.3);
    if (voice.string[1] > 0) seconds = std::max(seconds, voice.string[1] * std::sqrt(220 / frequency));
    // Struck and plucked sounds ring out, however short the note is written.
    if (!voice.shaped && voice.wave == Wave::None) return seconds;
    double shapedSeconds = note.length + voice.envelope.release;
    // Without sustain, attack and two decays leave a ten thousandth, so a long note needs no more
    // samples.
    if (voice.envelope.sustain == 0)
        shapedSeconds = std::min(shapedSeconds, voice.envelope.attack + voice.envelope.decay * 2);
    // An envelope that counts for everything ends everything; otherwise the part that rings
    // longest decides.
    return voice.shaped ? shapedSeconds : std::max(seconds, shapedSeconds);
}

// Adds one note to what is already there, so notes may overlap. The random numbers are shared by
// all notes of a piece, so another order of calls gives another noise.
void Play(const Voice& voice, const Note& note, double detune, double pan, std::minstd_rand& random, Samples& out) {
    // Key 69 is 440 Hz, and 12 half tones double it.
    const double frequency = 440 * std::pow(2, (note.key + detune - 69) / 12);
    const size_t count = size_t(SecondsOf(voice, note, frequency) * Rate), start = size_t(note.time * Rate);
    // Both sides grow together, since the rest of the code takes the left length for both.
    if (out.left.size() < start + count) out.left.resize(start + count), out.right.resize(start + count);

    std::vector<double> string;
    if (voice.string[1] > 0) string = PluckString(frequency, voice, note.strength, count, random);
    const Sweep lowpass{voice.lowpass[0], voice.lowpass[1], voice.lowpass[2]};
    const Sweep highpass{voice.highpass[0], voice.highpass[1], voice.highpass[2]};
    const Sweep bandpass{voice.bandpass[0], voice.bandpass[1], voice.bandpass[2]};
    Ringing ringing(voice, note, frequency);
    // New for each note, so that none starts with the remains of another.
    Filter low, high, band, knock;
    std::vector<Filter> mouth(voice.formants.size());
    // Keeps the power the same at every place: the middle gives 0.707 on both sides, -1 gives 1
    // and 0.
    const double left = std::cos((pan + 1) * std::numbers::pi / 4), right = std::sin((pan + 1) * std::numbers::pi / 4);
    auto noise = [&] { return double(random()) / std::minstd_rand::max() * 2 - 1; };
    double phase = 0;
    for (size_t i = 0; i < count; ++i) {
        const double time = double(i) / Rate;
        double key = 0;
        if (voice.bend[2] > 0) {
            const double way = std::min(1.0, time / voice.bend[2]);
            // Moves fast at first and settles gently: halfway through, way * (2 - way) is 0.75. A
            // bend from -2 to 0 is then at -0.5.
            key += voice.bend[0] + (voice.bend[1] - voice.bend[0]) * way * (2 - way);
        }
        if (voice.vibrato[0] > 0)
            key += voice.vibrato[1] * std::sin(Turn * voice.vibrato[0] * time) * std::min(1.0, time * 3);
        const double step = frequency * (key == 0 ? 1 : std::exp2(key / 12)) / Rate;
        // Summed up step by step, so a moving pitch leaves no jump in the wave. It isn't brought
        // back to one turn here, as partials with broken ratios would jump there.
        phase += step;

        double value = ringing.Next(phase, step);
        if (!string.empty()) value += string[i];
        // Reaches the sound once: with an envelope of its own at the end, behind the filters,
        // otherwise just on the wave or noise.
        const double shape = voice.shaped || voice.wave != Wave::None ? voice.envelope.At(time, note.length) : 1;
        if (voice.wave == Wave::Noise)
            value += noise() * (voice.shaped ? 1 : shape);
        else if (voice.wave != Wave::None) {
            double bent = phase;
            // Shifts the phase by a second sine at fm[0] times the frequency. The division by Turn
            // makes turns of the amount, which is in radians.
            if (voice.fm[1] > 0)
                bent += voice.fm[1] * std::exp(-time / std::max(voice.fm[2], 1e-3)) *
                        std::sin(Turn * phase * voice.fm[0]) / Turn;
            value += WaveAt(voice.wave, bent, step) * (voice.shaped ? 1 : shape);
        }
        if (voice.strike[0] > 0) {
            // Drawn also after the knock has faded, so the cut below doesn't shift the random
            // numbers that follow.
            const double grain = noise();
            if (time < 5 * voice.strike[2])  // then it is 170 dB lower
                value += voice.strike[0] * note.strength * std::exp(-4 * time / voice.strike[2]) *
                         knock.Run(grain, voice.strike[1], Filter::Band, 1.2);
        }
        // The filters stand in a row, each working on what the last one left; a start of 0 leaves
        // one out.
        if (voice.lowpass[0] > 0) value = low.Run(value, lowpass.At(time), Filter::Low);
        if (voice.highpass[0] > 0) value = high.Run(value, highpass.At(time), Filter::High);
        if (voice.bandpass[0] > 0) value = band.Run(value, bandpass.At(time), Filter::Band, 1.5);
        if (!mouth.empty()) {
            // All formants hear the same source side by side, and their sum takes its place.
            const double source = std::exchange(value, 0);
            for (size_t k = 0; k < mouth.size(); ++k) {
                const auto& [from, to, level] = voice.formants[k];
                const double here = Sweep{from, to, note.length}.At(time);
                // The band is 60 Hz wide plus 6 percent of its frequency: at 1000 Hz that is 120
                // Hz, a resonance of 8.3.
                value += level * mouth[k].Run(source, here, Filter::Band, here / (60 + 0.06 * here));
            }
        }
        if (voice.shaped) value *= shape;
        // The first 20 and last 200 samples are faded, as a note that starts or stops at once
        // would click.
        value *=
            voice.volume * note.strength * std::min(1.0, double(i + 1) / 20) * std::min(1.0, double(count - i) / 200);
        out.left[start + i] += float(value * left);
        out.right[start + i] += float(value * right);
    }
}

// A room: eight echoes of different length that feed each other and lose their highs.
void AddReverb(const Samples& input, double seconds, Samples& out) {
    // No length is a multiple of another, so the echoes seldom fall together and don't ring as one
    // tone.
    constexpr std::array<size_t, 8> lengths{1123, 1307, 1481, 1669, 1867, 2089, 2309, 2539};
    std::array<std::vector<double>, 8> lines;
    std::array<double, 8> gains{}, damped{};
    std::array<size_t, 8> places{};
    for (size_t i = 0; i < 8; ++i) {
        lines[i].resize(lengths[i]);
        // A line of this length is passed Rate * seconds / length times in the given time; the
        // gains of those trips together make a thousandth.
        gains[i] = std::pow(10, -3 * double(lengths[i]) / (Rate * seconds));
    }
    // Runs just as far as out reaches, so the caller must lengthen out first to give the room time
    // to fade.
    const size_t count = out.left.size();
    constexpr size_t delay = 500;
    for (size_t i = 0; i < count; ++i) {
        // The first reflection comes 500 samples late; behind the end of the input the room is fed
        // silence.
        const double left = i >= delay && i - delay < input.left.size() ? input.left[i - delay] : 0;
        const double right = i >= delay && i - delay < input.right.size() ? input.right[i - delay] : 0;
        std::array<double, 8> heard{};
        double sum = 0;
        for (size_t line = 0; line < 8; ++line) {
            // Goes 55 percent of the way to the new value, which smooths the highs away on each
            // trip.
            damped[line] += 0.55 * (lines[line][places[line]] - damped[line]);
            heard[line] = damped[line] * gains[line];
            sum += heard[line];
        }
        for (size_t line = 0; line < 8; ++line) {
            // Mixes the lines without adding power. If one alone gives 1, it gets 0.75 back and
            // the other seven -0.25 each, whose squares again add up to 1. That needs the full
            // sum, hence the two loops.
            lines[line][places[line]] = heard[line] - sum / 4 + (line % 2 ? right : left) * 0.5;
            if (++places[line] == lengths[line]) places[line] = 0;
        }
        out.left[i] += float(heard[0] - heard[2] + heard[4] - heard[6]);
        out.right[i] += float(heard[1] - heard[3] + heard[5] - heard[7]);
    }
}

// What sounds on after the end is heard over the beginning, as if the piece had always been playing.
void WrapTail(std::vector<float>& samples, size_t length) {
    // With a length of 5, sample 5 is added to 0 and sample 11 to 1, so a tail of several rounds
    // fits, too. The length must not be 0. The resize also fills a piece that is too short with
    // silence.
    for (size_t i = length; i < samples.size(); ++i) samples[i % length] += samples[i];
    samples.resize(length);
}

void CutSilence(Samples& samples) {
    float loudest = 0;
    for (size_t i = 0; i < samples.left.size(); ++i)
        loudest = std::max({loudest, std::abs(samples.left[i]), std::abs(samples.right[i])});
    // Takes off the end while both sides stay below 0.2 percent of the loudest sample, about 54 dB
    // down. One sample is kept if there is any, and pure silence isn't shortened, as nothing is
    // less than 0.
    size_t end = samples.left.size();
    while (end > 1 && std::max(std::abs(samples.left[end - 1]), std::abs(samples.right[end - 1])) < loudest * 0.002f)
        --end;
    samples.left.resize(end);
    samples.right.resize(end);
    // Fades the last fiftieth of a second, or all of a shorter sound; the very last sample becomes
    // 0.
    const size_t fade = std::min<size_t>(end, Rate / 50);
    for (size_t i = 0; i < fade; ++i) {
        const float level = float(i) / float(fade);
        samples.left[end - 1 - i] *= level;
        samples.right[end - 1 - i] *= level;
    }
}

}  // namespace

// The variant moves all keys by that many half tones and also changes the noise.
Samples Render(const json& recipe, const json& voices, double variant) {
    RefuseUnknown(recipe, {"tempo", "swing", "bar", "form", "chords", "loop", "seconds", "variants", "layers", "reverb",
                           "room", "echo", "loudness", "comment"});
    const double reverb = recipe.value("reverb", 0.1), room = recipe.value("room", 0.8);
    Samples dry, wet;
    // Variant 0 starts from 1000 and variant 1.5 from 1015.
    std::minstd_rand random(uint32_t(1000 + variant * 10));
    for (const json& layer : recipe.at("layers")) {
        json merged = json::object();
        if (layer.contains("voice")) {
            const std::string name = layer["voice"];
            if (!voices.contains(name)) throw std::runtime_error("unknown voice \"" + name + '"');
            merged = voices[name];
        }
        // Both volumes count: 0.5 for the instrument and 0.8 for the layer give 0.4. This must be
        // read before the update, which puts the layer's members in place of the instrument's.
        const double volume = merged.value("volume", 1.0) * layer.value("volume", 1.0);
        merged.update(layer);
        merged["volume"] = volume;
        const Voice voice = ReadVoice(merged);
        Samples part;
        double side = 1;
        for (Note note : ReadNotes(recipe, merged)) {
            note.key += variant;
            // The side changes before each note, so with pan 0 and width 0.3 the first plays at
            // -0.3 and the second at 0.3.
            const double pan = std::clamp(voice.pan + (side = -side) * voice.width, -1.0, 1.0);
            // With detune the note is played twice, half of it higher towards the left and half of
            // it lower towards the right.
            Play(voice, note, voice.detune / 2, voice.detune ? pan - 0.4 : pan, random, part);
            if (voice.detune) Play(voice, note, -voice.detune / 2, pan + 0.4, random, part);
        }
        auto mix = [&](Samples& target, double level) {
            const size_t size = std::max(target.left.size(), part.left.size());
            target.left.resize(size), target.right.resize(size);
            for (size_t i = 0; i < part.left.size(); ++i) {
                target.left[i] += float(part.left[i] * level);
                target.right[i] += float(part.right[i] * level);
            }
        };
        mix(dry, 1);
        // Kept apart from the dry sum, so that each layer can send its own amount into the room.
        mix(wet, voice.reverb >= 0 ? voice.reverb : reverb);
    }

    if (recipe.contains("echo")) {  // seconds, how much comes back, how much of that goes round again
        const auto echo = recipe["echo"].get<std::array<double, 3>>();
        // Leaves time for six further echoes behind the end.
        const size_t delay = size_t(echo[0] * Rate), tail = delay * 6;
        std::vector<float> left = dry.left, right = dry.right;
        left.resize(left.size() + tail), right.resize(right.size() + tail);
        Samples heard{std::vector<float>(left.size()), std::vector<float>(left.size())};
        // Left answers right and the other way round. The echoes are gathered apart and added
        // after the loop, so the copies still hold the plain sound while they are read.
        for (size_t i = delay; i < left.size(); ++i) {  // from side to side
            heard.left[i] = float(right[i - delay] * echo[1] + heard.right[i - delay] * echo[2]);
            heard.right[i] = float(left[i - delay] * echo[1] + heard.left[i - delay] * echo[2]);
        }
        for (size_t i = 0; i < left.size(); ++i) left[i] += heard.left[i], right[i] += heard.right[i];
        dry = {left, right};
    }
    // AddReverb stops where these samples end, so they are lengthened by the room's time
    // beforehand. The right side is set to the new left length.
    dry.left.resize(dry.left.size() + size_t(room * Rate));
    dry.right.resize(dry.left.size());
    AddReverb(wet, room, dry);

    const bool loop = recipe.value("loop", false);
    if (loop) {
        const size_t length = size_t(std::lround(SongLength(recipe) * Rate));
        if (length == 0) throw std::runtime_error("a loop needs chords or seconds, which say how long it is");
        // A loop isn't cut like other sounds, since it must keep exactly the length of its music.
        WrapTail(dry.left, length);
        WrapTail(dry.right, length);
    } else {
        CutSilence(dry);
    }

    // Above 0, so that silence doesn't lead to a division by 0.
    float peak = 1e-6f;
    for (size_t i = 0; i < dry.left.size(); ++i) peak = std::max({peak, std::abs(dry.left[i]), std::abs(dry.right[i])});
    const double wanted = recipe.value("loudness", loop ? -23.0 : -20.0);
    // Turns the missing decibels into a factor but keeps the peak at or below 0.84. From -26 to
    // -20 would be a factor of 2; with a peak of 0.6, 0.84 / 0.6 = 1.4 wins. A loop is measured as
    // a whole, other sounds by their loudest 0.2 seconds, so silence around a short one doesn't
    // make it count as quieter.
    const double gain = std::min(std::pow(10, (wanted - Loudness(dry, loop ? 0 : 0.2)) / 20), 0.84 / peak);
    for (float& value : dry.left) value = float(value * gain);
    for (float& value : dry.right) value = float(value * gain);
    return dry;
}

// Gives decibels from the mean power of both sides added, after two filters that lift the highs
// and take away the deepest lows. With a stretch above 0 it is the loudest stretch of that many
// seconds, otherwise the whole.
double Loudness(const Samples& samples, double stretch) {
    struct Biquad {
        double b0, b1, b2, a1, a2, first = 0, second = 0;
        double Run(double in) {
            const double out = b0 * in + first;
            first = b1 * in - a1 * out + second;
            second = b2 * in - a2 * out;
            return out;
        }
    };
    auto shelf = [] {
        // High is 10^(4/20) = 1.58, so the highs are raised by 4 dB.
        const double k = std::tan(std::numbers::pi * 1681.97 / Rate), q = 0.70718, high = std::pow(10, 4.0 / 20);
        const double middle = std::pow(high, 0.49967), a0 = 1 + k / q + k * k;
        return Biquad{(high + middle * k / q + k * k) / a0, 2 * (k * k - high) / a0,
                      (high - middle * k / q + k * k) / a0, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
    };
    auto highpass = [] {
        const double k = std::tan(std::numbers::pi * 38.1355 / Rate), q = 0.50033, a0 = 1 + k / q + k * k;
        return Biquad{1 / a0, -2 / a0, 1 / a0, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
    };
    const size_t count = samples.left.size();
    // At least 1, because the sum is divided by it even when there is little to measure.
    const size_t window = stretch > 0 ? size_t(stretch * Rate) : std::max<size_t>(count, 1);
    std::vector<double> power(count);
    for (const std::vector<float>* side : {&samples.left, &samples.right}) {
        // Made anew for each side, as the filters remember the signal and the left would else
        // sound on in the right.
        Biquad first = shelf(), second = highpass();
        for (size_t i = 0; i < count; ++i) power[i] += std::pow(second.Run(first.Run((*side)[i])), 2);
    }
    double sum = 0, loudest = 1e-12;
    for (size_t i = 0; i < count; ++i) {
        // A running sum: each sample adds its power and the one that leaves the window is taken
        // off, so with a window of 3, sample 3 removes sample 0. A sound shorter than the window
        // is still divided by the full window.
        sum += power[i] - (i >= window ? power[i - window] : 0);
        loudest = std::max(loudest, sum / double(window));
    }
    // The loudest starts at 1e-12, so silence gives a very low figure instead of the logarithm of
    // 0.
    return -0.691 + 10 * std::log10(loudest);
}

}  // namespace Sound
