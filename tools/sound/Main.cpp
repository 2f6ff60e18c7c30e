// sound SOURCE OUTPUT
// Renders the recipes in the folder SOURCE that are newer than their sounds in OUTPUT, and removes sounds without a
// recipe.

#include <vorbis/vorbisenc.h>

#include <atomic>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <mutex>
#include <nlohmann/json.hpp>
#include <set>
#include <thread>

#include "Synth.h"

namespace fs = std::filesystem;
using nlohmann::json;

namespace {

constexpr size_t LongestWave = 3;  // seconds; what is longer would take too much room

json ReadJson(const fs::path& path) {
    std::ifstream file(path);
    return json::parse(file);
}

// Interleaves both sides as 16 bit numbers behind a plain header. Values must lie within -1 to 1,
// or they don't fit into int16_t; Sound::Render keeps the peak at 0.84, which becomes 27524. Both
// sides must be equally long.
void WriteWave(const fs::path& path, const Sound::Samples& samples) {
    std::vector<int16_t> data;
    data.reserve(samples.left.size() * 2);
    for (size_t i = 0; i < samples.left.size(); ++i)
        for (float value : {samples.left[i], samples.right[i]}) data.push_back(int16_t(std::lround(value * 32767)));
    const uint32_t size = uint32_t(data.size() * 2);
    // Written to the file as it lies in memory, so the order and widths of the members are the
    // file format. A new member or padding would break it, which the static_assert catches.
    struct {
        char riff[4] = {'R', 'I', 'F', 'F'};
        uint32_t rest;
        char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
        uint32_t formatSize = 16;
        uint16_t pcm = 1, channels = 2;
        // A frame is two channels of two bytes, hence 4 bytes per frame and Rate * 4 per second.
        uint32_t rate = Sound::Rate, bytesPerSecond = Sound::Rate * 4;
        uint16_t frame = 4, bits = 16;
        char dataName[4] = {'d', 'a', 't', 'a'};
        uint32_t size;
    } header{.rest = 36 + size, .size = size};
    static_assert(sizeof header == 44);
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(&header), sizeof header);
    file.write(reinterpret_cast<const char*>(data.data()), size);
    if (!file) throw std::runtime_error("can't write " + path.string());
}

// Samples go into the encoder in steps, come out as blocks, then packets, then pages, and the
// pages go to the file. The encoder's objects build on one another, so they are set up in this
// order and cleared in reverse.
void WriteOgg(const fs::path& path, const Sound::Samples& samples) {
    std::ofstream file(path, std::ios::binary);
    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, 2, Sound::Rate, 0.4f)) throw std::runtime_error("can't set up the Ogg encoder");
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    // The number names the stream within the file; any would do, as there is a single one.
    ogg_stream_init(&stream, 1);
    ogg_packet header, comments, code;
    vorbis_analysis_headerout(&state, &comment, &header, &comments, &code);
    // A decoder needs these three packets first and in this order. The flush below ends their
    // page, so that the sound starts on a new one.
    for (ogg_packet* packet : {&header, &comments, &code}) ogg_stream_packetin(&stream, packet);

    ogg_page page;
    auto write = [&] {
        file.write(reinterpret_cast<const char*>(page.header), page.header_len);
        file.write(reinterpret_cast<const char*>(page.body), page.body_len);
    };
    while (ogg_stream_flush(&stream, &page)) write();
    constexpr size_t step = 4096;
    // The <= gives a last round with a count of 0 when the length is a multiple of the step: 8192
    // samples make rounds at 0, 4096 and 8192, and the last one ends the stream. With 5000 samples
    // the second round is short, and the extra call below ends it.
    for (size_t done = 0; done <= samples.left.size(); done += step) {
        const size_t count = std::min(step, samples.left.size() - done);
        float** buffer = vorbis_analysis_buffer(&state, int(step));
        std::copy_n(samples.left.data() + done, count, buffer[0]);
        std::copy_n(samples.right.data() + done, count, buffer[1]);
        vorbis_analysis_wrote(&state, int(count));
        if (count && count < step) vorbis_analysis_wrote(&state, 0);  // a count of 0 ends the stream
        // A step can complete several blocks or none, so the encoder is emptied before it gets
        // more samples.
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&state, &packet)) {
                ogg_stream_packetin(&stream, &packet);
                while (ogg_stream_pageout(&stream, &page)) write();
            }
        }
    }
    while (ogg_stream_flush(&stream, &page)) write();
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    // A stream that couldn't be opened stays failed, so this check covers the opening, too.
    if (!file) throw std::runtime_error("can't write " + path.string());
}

// Renders the sounds of a recipe that are older than the recipe or than "common". Gives the names of them all.
std::vector<std::string> RenderRecipe(const fs::path& file, const fs::path& output, const json& voices,
                                      fs::file_time_type common) {
    const json recipe = ReadJson(file);
    const bool loop = recipe.value("loop", false);
    // A sound must be newer than its recipe, the instruments and this program to be kept.
    const auto changed = std::max(common, fs::last_write_time(file));
    const auto variants = recipe.value("variants", std::vector<double>{});
    std::vector<std::string> names;
    // Without variants there is one round and the plain name. Three variants in Click.json give
    // Click1, Click2 and Click3.
    for (size_t i = 0; i < std::max<size_t>(variants.size(), 1); ++i) {
        names.push_back(file.stem().string() + (variants.empty() ? "" : std::to_string(i + 1)));
        const fs::path wave = output / (names.back() + ".wav"), ogg = output / (names.back() + ".ogg");
        const fs::path& old = fs::exists(ogg) ? ogg : wave;
        // The name is already in the list by now, so a sound that is skipped here still counts as
        // known and main doesn't remove it.
        if (fs::exists(old) && fs::last_write_time(old) > changed) continue;
        const Sound::Samples samples = Sound::Render(recipe, voices, variants.empty() ? 0 : variants[i]);
        // The new sound may get the other format, when it has become a loop or longer; the old
        // file would else stay beside it.
        fs::remove(old);
        const bool isLong = samples.left.size() > LongestWave * Sound::Rate;
        loop || isLong ? WriteOgg(ogg, samples) : WriteWave(wave, samples);
    }
    return names;
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) {
        std::cerr << "usage: sound SOURCE OUTPUT\n";
        return 2;
    }
    const fs::path source = arguments[1], output = arguments[2];
    fs::create_directories(output);

    std::atomic<bool> failed = false;
    std::mutex lock;
    // Takes the lock itself, so it must not be called by a thread that holds it. The lock keeps
    // lines of several threads apart.
    auto report = [&](const fs::path& file, const std::string& reason) {
        std::lock_guard guard(lock);
        std::cerr << file.string() << ": error: " << reason << '\n';
        failed = true;
    };

    const fs::path voicesFile = source / "Voices.json", eventsFile = source / "Events.json";
    json voices;
    std::vector<fs::path> recipes;
    std::set<std::string> names;
    try {
        voices = ReadJson(voicesFile);
    } catch (const std::exception& error) {
        report(voicesFile, error.what());
        return 1;
    }
    // A change of this program or of an instrument can change every sound.
    const auto common = std::max(fs::last_write_time("/proc/self/exe"), fs::last_write_time(voicesFile));
    for (const auto& entry : fs::directory_iterator(source)) {
        const fs::path& file = entry.path();
        // These two lie among the recipes but aren't any. The comparison works because the
        // iterator's paths begin with the same source path.
        if (file.extension() != ".json" || file == voicesFile || file == eventsFile) continue;
        recipes.push_back(file);
    }

    // The threads share this counter; next++ gives each index to one thread, so no recipe is
    // rendered twice.
    std::atomic<size_t> next = 0;
    auto work = [&] {
        for (size_t i = next++; i < recipes.size(); i = next++) {
            try {
                const std::vector<std::string> made = RenderRecipe(recipes[i], output, voices, common);
                std::lock_guard guard(lock);
                names.insert(made.begin(), made.end());
            } catch (const std::exception& error) {
                report(recipes[i], error.what());
            }
        }
    };
    {
        // The threads are joined when this vector goes out of scope, so names is complete and no
        // longer changes below.
        std::vector<std::jthread> threads;
        for (int i = 0; i < 3; ++i) threads.emplace_back(work);
    }

    try {
        const json banks = ReadJson(eventsFile);
        for (const auto& [bank, events] : banks.items())
            for (const auto& [event, action] : events.items()) {
                auto lists = action.value("moods", std::map<std::string, std::vector<std::string>>{});
                // The plain list joins the moods under a name of its own, so that one loop checks
                // them all.
                lists["usual"] = action.value("sounds", std::vector<std::string>{});
                for (const auto& [mood, sounds] : lists)
                    for (const std::string& name : sounds)
                        if (!names.contains(name))
                            report(eventsFile, event + " names the sound " + name + ", which has no recipe");
            }
    } catch (const std::exception& error) {
        report(eventsFile, error.what());
    }
    // Goes by the name without its ending, so "Click1.ogg" stays if "Click1" was made. This must
    // come after the rendering, which fills the names.
    for (const auto& entry : fs::directory_iterator(output))
        if (!names.contains(entry.path().stem())) fs::remove(entry.path());
    return failed;
}
