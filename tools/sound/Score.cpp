/*
 * Turns the music of a recipe, written as words, into notes with times in seconds. Sections lays
 * the sections of the song end to end and reads their chords; ReadNotes then walks through a
 * layer's words in each section and takes the keys from note names or from the chord that sounds
 * at that beat. Places are counted in beats until a note is made, where swing, tempo, strum and
 * chance turn them into seconds. SongLength uses the same sections, so both agree on where the
 * chords end. What can't be read throws, with the word or section in most messages.
 */
#include "Score.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <nlohmann/json.hpp>
#include <random>
#include <sstream>
#include <stdexcept>

using nlohmann::json;

namespace Sound {
namespace {

struct Chord {
    double beats = 4;
    // May lie outside 0 to 11: "Cb" is -1.
    int bass = 0;  // as half tones above C, like the tones
    std::vector<int> tones;
};

struct Section {
    std::string name;
    // In beats; begin counts from the start of the song.
    double begin = 0, beats = 0;
    std::vector<Chord> chords;
};

// Takes a text or a list of lines. A space goes behind each line, so that the last word of one
// doesn't run into the first of the next. Bar lines are for the reader's eye and fall out.
std::vector<std::string> Words(const json& text) {
    std::string joined;
    if (text.is_array())
        for (const json& line : text) joined += line.get<std::string>() + ' ';
    else
        joined = text.get<std::string>();
    std::istringstream stream(joined);
    std::vector<std::string> words;
    for (std::string word; stream >> word;)
        if (word != "|") words.push_back(word);
    return words;
}

// What is written for a section: {"A C": …} serves both A and C, and without names it serves all.
const json* PartFor(const json& parts, const std::string& section) {
    // The result points into parts, which must therefore outlive it.
    if (!parts.is_object()) return &parts;
    for (const auto& [names, part] : parts.items())
        if (std::ranges::count(Words(names), section) > 0) return &part;
    return nullptr;
}

// "G4:1.5" is the word "G4", 1.5 beats long.
double TakeBeats(std::string& word, double beats) {
    // Cuts the length off the word, so that the caller goes on with the bare name; without a colon
    // the given length holds.
    const size_t colon = word.find(':');
    if (colon == std::string::npos) return beats;
    beats = std::stod(word.substr(colon + 1));
    word.erase(colon);
    return beats;
}

// Reads "C", "F#" or "Bb" from the front of the word.
int TakeTone(std::string& word) {
    constexpr int tones[] = {9, 11, 0, 2, 4, 5, 7};  // A to G
    if (word.empty() || word[0] < 'A' || word[0] > 'G') throw std::runtime_error("\"" + word + "\" is no note");
    int tone = tones[word[0] - 'A'];
    word.erase(0, 1);
    // Signs add up: "Bb" is 11 - 1 = 10, and "F##" is 5 + 2 = 7.
    for (; !word.empty() && (word[0] == '#' || word[0] == 'b'); word.erase(0, 1)) tone += word[0] == '#' ? 1 : -1;
    return tone;
}

// Takes a note with one digit as its octave. C4 is 12 + 48 + 0 = 60, and A4 is 12 + 48 + 9 = 69.
double ReadKey(std::string word) {
    const std::string whole = word;
    const int tone = TakeTone(word);
    if (word.size() != 1 || !std::isdigit(static_cast<unsigned char>(word[0])))
        throw std::runtime_error("\"" + whole + "\" needs an octave, like C4");
    return 12 + 12 * (word[0] - '0') + tone;
}

// Takes the word apart from both ends: length, root, bass behind the slash, and what is left must
// be a kind. "Am/G:2" lasts 2 beats, has root 9 and bass 7, and "m" gives the tones 9, 0 and 4.
Chord ReadChord(std::string word, double beats) {
    static const std::map<std::string, std::vector<int>> kinds{{"", {0, 4, 7}},
                                                               {"m", {0, 3, 7}},
                                                               {"7", {0, 4, 7, 10}},
                                                               {"maj7", {0, 4, 7, 11}},
                                                               {"m7", {0, 3, 7, 10}},
                                                               {"6", {0, 4, 7, 9}},
                                                               {"m6", {0, 3, 7, 9}},
                                                               {"sus2", {0, 2, 7}},
                                                               {"sus4", {0, 5, 7}},
                                                               {"7sus4", {0, 5, 7, 10}},
                                                               {"add9", {0, 2, 4, 7}},
                                                               {"m9", {0, 2, 3, 7, 10}},
                                                               {"maj9", {0, 2, 4, 7, 11}},
                                                               {"dim", {0, 3, 6}},
                                                               {"m7b5", {0, 3, 6, 10}}};
    const std::string whole = word;
    Chord chord;
    chord.beats = TakeBeats(word, beats);
    const int root = TakeTone(word);
    chord.bass = root;
    if (const size_t slash = word.find('/'); slash != std::string::npos) {
        std::string bass = word.substr(slash + 1);
        chord.bass = TakeTone(bass);
        word.erase(slash);
    }
    const auto kind = kinds.find(word);
    if (kind == kinds.end()) throw std::runtime_error("\"" + whole + "\" is no known chord");
    for (int tone : kind->second) chord.tones.push_back((root + tone) % 12);
    return chord;
}

// A song is a row of sections, each with its chords. Without a form it is one section.
std::vector<Section> Sections(const json& song) {
    std::vector<Section> sections;
    double begin = 0;
    for (const std::string& name : Words(song.value("form", json("-")))) {
        // The length grows with the chords alone, so a section of a song without chords keeps 0
        // beats.
        Section section{name, begin, 0, {}};
        if (song.contains("chords")) {
            const json* chords = PartFor(song["chords"], name);
            if (!chords) throw std::runtime_error("section " + name + " has no chords");
            for (const std::string& word : Words(*chords)) {
                section.chords.push_back(ReadChord(word, song.value("bar", 4.0)));
                section.beats += section.chords.back().beats;
            }
        }
        begin += section.beats;
        sections.push_back(std::move(section));
    }
    return sections;
}

// The given tone of the chord, counted upward from the lowest one that isn't below "low"; "r" is its bass note.
double ChordKey(const Chord& chord, const std::string& word, int low) {
    const bool bass = word == "r" || word == "R";
    int left = bass ? 1 : std::stoi(word);
    if (left < 1) throw std::runtime_error("\"" + word + "\" is no tone of a chord");
    // Walks up key by key and counts the fitting ones. For C major from 48 on, "1" is 48, "2" is
    // 52, "3" is 55 and "4" is 60, so numbers beyond the chord's size go on in the next octave.
    for (int key = low;; ++key) {
        const int tone = key % 12;
        // The added octave brings a bass of -1 to 11, where key % 12 can meet it.
        const bool fits =
            bass ? tone == (chord.bass + 12) % 12 : std::ranges::find(chord.tones, tone) != chord.tones.end();
        if (fits && --left == 0) return word == "R" ? key + 12 : key;
    }
}

// Takes off chord after chord until the beat lies within one. With chords of 4 beats, beat 4
// belongs to the second, and the small tolerance keeps that so after rounding. Needs at least one
// chord; past the end the last one goes on.
const Chord& ChordAt(const Section& section, double beat) {
    for (const Chord& chord : section.chords)
        if ((beat -= chord.beats) < -1e-6) return chord;
    return section.chords.back();
}

// How strongly a melody's note is played when nothing is written about it: more on the beat, when long and when high.
double Accent(double beat, double beats, double bar, double key) {
    // The remainder is near 0 on both sides of a multiple, so sums of uneven steps that miss the
    // beat by a hair still count.
    const auto fallsOn = [&](double every) { return std::abs(std::remainder(beat, every)) < 1e-6; };
    // Key 60 counts 1, and three octaves higher, at 96, it is 2.
    return (fallsOn(bar) ? 1.15 : fallsOn(1) ? 1 : 0.85) * std::pow(beats, 0.1) * std::exp2((key - 60) / 36);
}

}  // namespace

// Written seconds go before the chords. Otherwise it is the end of the last section: 8 beats at
// tempo 120 are 4 seconds. Without either it is 0, which Render refuses for a loop.
double SongLength(const json& song) {
    if (song.contains("seconds")) return song["seconds"];
    const Section last = Sections(song).back();
    return (last.begin + last.beats) * 60 / song.value("tempo", 60.0);
}

// Notes are played once through, while a pattern starts again from its first word until the chords
// of the section are over.
std::vector<Note> ReadNotes(const json& song, const json& layer) {
    const double beatLength = 60 / song.value("tempo", 60.0), swing = song.value("swing", 0.0);
    const double step = layer.value("step", 1.0), strum = layer.value("strum", 0.0), loose = layer.value("loose", 0.0);
    const std::vector<double> strengths = layer.value("strength", std::vector<double>{1});
    const bool followsChords = layer.contains("pattern");
    const bool isMelody = song.contains("chords") && !followsChords && loose > 0 && !layer.contains("strength");
    // The reference keeps the chosen text alive to the end of the function, which part below
    // relies on.
    const json& text = followsChords ? layer["pattern"] : layer.value("notes", json("C4"));
    const int low = int(ReadKey(layer.value("low", std::string("C3"))));

    // Swing moves the middle of each beat and leaves its ends: with 0.1, beat 2.5 sounds at 2.6
    // and beat 2.25 at 2.3, but 3 stays 3.
    auto seconds = [&](double beat) {
        const double whole = std::floor(beat + 1e-9), part = beat - whole, middle = 0.5 + swing;
        return (whole + (part < 0.5 ? part * 2 * middle : middle + (part - 0.5) * 2 * (1 - middle))) * beatLength;
    };
    // A fixed seed, so that a recipe gives the same notes each time.
    std::minstd_rand random(7);
    auto chance = [&] { return double(random()) / std::minstd_rand::max() * 2 - 1; };

    std::vector<Note> notes;
    for (const Section& section : Sections(song)) {
        const json* part = PartFor(text, section.name);
        if (!part) continue;
        const std::vector<std::string> words = Words(*part);
        if (followsChords && section.chords.empty()) throw std::runtime_error("a pattern needs chords");
        // The offset counts anew in each section.
        double beat = layer.value("at", 0.0);
        for (size_t i = 0; i < words.size() || (followsChords && beat < section.beats - 1e-6); ++i) {
            // A pattern that is longer than the section is cut off here.
            if (followsChords && beat >= section.beats - 1e-6) break;
            std::string word = words[i % words.size()];
            const double beats = TakeBeats(word, step);
            if (word != "-") {
                std::istringstream chord(word);
                double delay = 0;
                // "C4+E4+G4" is one chord; strum delays each further tone by that many seconds.
                for (std::string name; std::getline(chord, name, '+'); delay += strum) {
                    Note note;
                    note.key = followsChords ? ChordKey(ChordAt(section, beat), name, low) : ReadKey(name);
                    // Chance could move the first note before the start, but Play turns the time
                    // into an unsigned index.
                    note.time = std::max(0.0, seconds(section.begin + beat) + delay + loose * chance());
                    note.length = beats * beatLength;
                    // Counted by words, rests included, so the strengths keep their places in the
                    // rhythm.
                    note.strength = strengths[i % strengths.size()] * (1 + 5 * loose * chance());
                    if (isMelody) note.strength *= Accent(beat, beats, song.value("bar", 4.0), note.key);
                    notes.push_back(note);
                }
            }
            beat += beats;
        }
        // Notes that are too long would run into the next section; ones that are too short just
        // leave it quiet.
        if (!section.chords.empty() && beat > section.beats + 1e-6)
            throw std::runtime_error("the notes of section " + section.name + " are " + std::to_string(beat) +
                                     " beats long, its chords " + std::to_string(section.beats));
    }
    if (isMelody) {  // beside the other instruments it is as loud as without accents
        double power = 0;
        // The mean of the squares. Strengths 1.5 and 0.5 give 1.25; divided by its root they are
        // 1.34 and 0.45, whose squares have the mean 1.
        for (const Note& note : notes) power += note.strength * note.strength / double(notes.size());
        for (Note& note : notes) note.strength /= std::sqrt(power);
    }
    return notes;
}

}  // namespace Sound
