/*
 * Plays sounds by the names of events that a JSON file describes. Post applies what an event does
 * to others, then Play chooses a sound and adds a voice, which Begin puts on a channel once the
 * loader's thread has decoded it. Pump must be called regularly: its Update starts waiting voices,
 * moves fades and ducking, drops what has ended and replaces a lost device. The mixer is made at
 * first use, and its loader exists just while the device is open, so "loader" is the test for
 * sound. Other threads touch the sounds being decoded, the lost flag, and the Reader and Master
 * that the audio callback runs.
 */
#include "engine/system/Audio.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <condition_variable>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <span>
#include <stop_token>
#include <thread>
#include <utility>

#include <SDL.h>
#include <SDL_mixer.h>
#include <nlohmann/json.hpp>

#include "engine/content/Resources.h"
#include "engine/system/Files.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"

namespace Engine::Audio {
namespace {

constexpr const char* EventsFile = "Sounds/Events.json";
constexpr int Channels = 64;
constexpr double LatestEffect = 0.25;         // an effect whose sound is ready later than that is left out
constexpr double SecondsBetweenAttempts = 3;  // to find another sound device

// ---- What the content says ------------------------------------------------------------------------------------------

enum class Order { Random, Rising, Turns };

// What the content says about an event, with the values that hold when it leaves a member out, and
// below that what playing it has left behind. Voices point to events, so these must stay where
// they are in the table's map.
struct SoundEvent {
    std::string name;
    std::string bank;
    std::vector<std::string> sounds;
    std::map<std::string, std::vector<std::string>> moods;  // other sounds, while that mood lasts
    Order order = Order::Random;
    float volume = 1;
    // The largest change of speed either way: 0.2 plays the sound at 0.8 to 1.2 times its speed.
    float pitch = 0;
    // Seconds that must pass between two starts of the event. Music ignores it.
    double gap = 0.03;
    Bus bus = Bus::Effects;
    bool loop = false;
    // Above 0, the sound is taken as that many equal pieces, and goes on near the piece at which
    // it was stopped.
    int phrases = 0;
    // Seconds, both for the event's own sound to come in and for what it stops to go out.
    float fade = 0;
    float duck = 0.7f;
    // The name of a bus or of an event; a bus name wins, since Stop tries that first.
    std::string stop;
    std::string restart;
    std::string next;
    std::optional<std::string> mood;
    std::optional<Bus> mute;
    std::optional<Bus> unmute;

    // An index into the chosen list, -1 before the first. "next" may push it past the end, so Play
    // takes it modulo the size of the list.
    int lastSound = -1;
    double lastStart = -1e9;

    // A mood without sounds of its own falls back on the usual ones. As Post plays just events
    // with usual sounds, the list Play gets is never empty.
    const std::vector<std::string>& SoundsIn(const std::string& current) const {
        const auto found = moods.find(current);
        return found == moods.end() || found->second.empty() ? sounds : found->second;
    }
};

std::optional<Bus> BusNamed(std::string_view name) {
    if (name == "effects") return Bus::Effects;
    if (name == "music") return Bus::Music;
    return std::nullopt;
}

Bus ReadBus(const nlohmann::json& value) {
    const auto bus = BusNamed(value.get<std::string>());
    if (!bus) throw std::runtime_error("there are only the buses \"effects\" and \"music\"");
    return *bus;
}

Order ReadOrder(const nlohmann::json& value) {
    const auto name = value.get<std::string>();
    if (name == "random") return Order::Random;
    if (name == "rising") return Order::Rising;
    if (name == "turns") return Order::Turns;
    throw std::runtime_error("there are only the orders \"random\", \"rising\" and \"turns\"");
}

// Throws on a wrong value or an unknown member. The caller catches that for each member, so the
// event keeps its others.
void ReadMember(SoundEvent& event, const std::string& member, const nlohmann::json& value) {
    if (member == "sounds")
        value.get_to(event.sounds);
    else if (member == "moods")
        value.get_to(event.moods);
    else if (member == "order")
        event.order = ReadOrder(value);
    else if (member == "volume")
        value.get_to(event.volume);
    else if (member == "pitch")
        event.pitch = std::clamp(value.get<float>(), 0.f, 0.5f);
    else if (member == "gap")
        value.get_to(event.gap);
    else if (member == "bus")
        event.bus = ReadBus(value);
    else if (member == "loop")
        value.get_to(event.loop);
    else if (member == "phrases")
        value.get_to(event.phrases);
    else if (member == "fade")
        value.get_to(event.fade);
    else if (member == "duck")
        value.get_to(event.duck);
    else if (member == "stop")
        value.get_to(event.stop);
    else if (member == "restart")
        value.get_to(event.restart);
    else if (member == "next")
        value.get_to(event.next);
    else if (member == "mood")
        event.mood = value.get<std::string>();
    else if (member == "mute")
        event.mute = ReadBus(value);
    else if (member == "unmute")
        event.unmute = ReadBus(value);
    else
        throw std::runtime_error("there is no such member");
}

// Names to events; one that ends in "*" serves every name that begins so.
class EventTable {
public:
    EventTable() {
        const std::string path = Resources::FileOf(EventsFile);
        const std::optional<std::string> text = path.empty() ? std::nullopt : Files::ReadText(path);
        if (!text) {
            Log::Warning(Format("{0} is missing: the game is silent", EventsFile));
            return;
        }
        try {
            Read(nlohmann::json::parse(*text));
        } catch (const nlohmann::json::exception& error) {
            Log::Error(Format("{0}: {1}", EventsFile, error.what()));
        }
    }

    // The exact name comes first, then the longest beginning: "abc" tries "abc", "abc*", "ab*",
    // "a*" and "*". Null when nothing fits.
    SoundEvent* Find(std::string_view name) {
        if (const auto found = events.find(name); found != events.end()) return &found->second;
        for (std::size_t size = name.size() + 1; size-- > 0;) {
            const auto found = events.find(std::string(name.substr(0, size)) + "*");
            if (found != events.end()) return &found->second;
        }
        return nullptr;
    }

    bool IsEmpty() const { return events.empty(); }
    bool HasBank(const std::string& bank) const { return banks.contains(bank); }
    const auto& All() const { return events; }

private:
    // The file nests banks, events and members. A bank is noted even when it has no events, so
    // that it can be loaded. An event named in two banks belongs to the one read last.
    void Read(const nlohmann::json& file) {
        for (const auto& [bank, entries] : file.items()) {
            banks.insert(bank);
            for (const auto& [name, members] : entries.items()) {
                SoundEvent event{.name = name, .bank = bank};
                for (const auto& [member, value] : members.items()) {
                    try {
                        ReadMember(event, member, value);
                    } catch (const std::exception& error) {
                        Log::Error(Format("{0}: {1}, \"{2}\": {3}", EventsFile, name, member, error.what()));
                    }
                }
                events.insert_or_assign(name, std::move(event));
            }
        }
    }

    std::map<std::string, SoundEvent, std::less<>> events;
    std::set<std::string> banks;
};

// ---- Sounds in memory -----------------------------------------------------------------------------------------------

struct Sound {
    // Leaves Loading once, for Ready or Missing, except that a sound whose loader ended early
    // stays Loading until it is queued again.
    enum class State { Loading, Ready, Missing };

    std::string path;
    // Tells other threads that the chunk may be used: the loader sets the chunk first and this
    // afterwards, and readers look here before they touch the chunk.
    std::atomic<State> state = State::Loading;
    Mix_Chunk* chunk = nullptr;
    // Holds the samples of a bent sound. Its chunk merely points to them, so they must live as
    // long and never be resized.
    std::vector<std::int16_t> ownSamples;

    ~Sound() {
        if (chunk) Mix_FreeChunk(chunk);
    }
};

// Decodes sounds on a thread of its own, so that no frame waits for music.
class Loader {
public:
    void Add(std::shared_ptr<Sound> sound) {
        const std::lock_guard lock(guard);
        waiting.push_back(std::move(sound));
        wake.notify_one();
    }

private:
    void Run(const std::stop_token& stop) {
        while (true) {
            std::unique_lock lock(guard);
            // A stop ends the thread even when sounds are still waiting; those keep the state
            // Loading.
            if (!wake.wait(lock, stop, [&] { return !waiting.empty(); }) || stop.stop_requested()) return;
            const std::shared_ptr<Sound> sound = std::move(waiting.front());
            waiting.pop_front();
            // Decoding is slow, so the lock is let go first; otherwise Add would make the caller
            // wait for it.
            lock.unlock();
            sound->chunk = Mix_LoadWAV(sound->path.c_str());
            if (!sound->chunk)
                Log::Error(Format("The sound \"{0}\" can't be played: {1}", sound->path, Mix_GetError()));
            sound->state = sound->chunk ? Sound::State::Ready : Sound::State::Missing;
        }
    }

    std::mutex guard;
    std::condition_variable_any wake;
    std::deque<std::shared_ptr<Sound>> waiting;
    std::jthread thread{[this](const std::stop_token& stop) { Run(stop); }};  // last, so that it ends first
};

// The same sound a little faster and higher, or slower and lower.
std::shared_ptr<Sound> Bend(const Sound& sound, float speed) {
    const auto* samples = reinterpret_cast<const std::int16_t*>(sound.chunk->abuf);
    const std::size_t frames = sound.chunk->alen / 4;
    auto bent = std::make_shared<Sound>();
    bent->ownSamples.reserve(static_cast<std::size_t>(static_cast<float>(frames) / speed) * 2 + 2);
    // The next frame is read too, so the walk ends while there still is one.
    for (double place = 0; place + 1 < static_cast<double>(frames); place += speed) {
        const auto frame = static_cast<std::size_t>(place);
        const double part = place - static_cast<double>(frame);
        for (std::size_t side = 0; side < 2; ++side) {
            const double from = samples[frame * 2 + side], to = samples[frame * 2 + 2 + side];
            bent->ownSamples.push_back(static_cast<std::int16_t>(from + (to - from) * part));
        }
    }
    bent->chunk = Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(bent->ownSamples.data()),
                                    static_cast<Uint32>(bent->ownSamples.size() * sizeof(std::int16_t)));
    bent->state = Sound::State::Ready;
    return bent;
}

// ---- What is heard --------------------------------------------------------------------------------------------------

// The mixer begins every sound at its start. Music that goes on where it stopped is read from any place by this.
struct Reader {
    std::span<const Uint8> samples;
    std::size_t phrase;  // its length
    std::size_t place;

    static void Read(int, void* stream, int bytes, void* self) {
        auto& [samples, phrase, place] = *static_cast<Reader*>(self);
        for (auto out = std::span(static_cast<Uint8*>(stream), static_cast<std::size_t>(bytes)); !out.empty();) {
            const std::size_t count = std::min(out.size(), samples.size() - place);
            std::ranges::copy(samples.subspan(place, count), out.begin());
            // Wraps round at the end: with 4000 bytes, place 3600 and 1000 wanted, it copies 400,
            // goes back to 0, copies 600 and stands at 600.
            place = (place + count) % samples.size();
            out = out.subspan(count);
        }
    }
};

struct Voice {
    SoundEvent* event;
    std::string name;  // of the sound
    std::shared_ptr<Sound> sound;
    double asked;      // when
    int channel = -1;  // none until its sound is ready
    // From 0 to 1. A voice that fades downwards is dropped when it gets to 0.
    float gain = 1;
    float fading = 0;  // change of the gain in a second
    // On the heap because the audio callback keeps its address while voices move about in their
    // vector.
    std::unique_ptr<Reader> reader{};
};

// A steady clock, so setting the system's time disturbs neither gaps nor fades.
double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// In a cascade many sounds begin at the very same instant, and their sum would be cut off with a crack. So all are
// mixed this much lower, and the Master brings the mix back up, bending only its highest peaks.
constexpr float Headroom = 2;

// The last step of the mix. While it stays louder than a match on the board alone, it is brought half the way back.
struct Master {
    float power = 0;  // how loud it has been of late, squared

    // Follows the loudness over about 0.04 seconds, which is 3528 samples of both sides together.
    // If it is four times Loud, samples are multiplied by the root of 1/4, so the result is twice
    // Loud: halfway back in decibels.
    static void Mix(void* self, Uint8* stream, int bytes) {
        constexpr float Top = 32767, Knee = 0.7f * Top, Loud = 0.08f * Top, Moment = 0.04f * 44100 * 2;
        float& power = static_cast<Master*>(self)->power;
        for (auto& sample : std::span(reinterpret_cast<std::int16_t*>(stream), static_cast<std::size_t>(bytes) / 2)) {
            float level = std::abs(sample * Headroom);
            power += (level * level - power) / Moment;
            if (power > Loud * Loud) level *= std::sqrt(Loud / std::sqrt(power));
            // Above the knee the curve flattens and never passes Top: a level equal to Top comes
            // out at 0.7 + 0.3 * tanh(1), about 0.93 of it.
            if (level > Knee) level = Knee + (Top - Knee) * std::tanh((level - Knee) / (Top - Knee));
            sample = static_cast<std::int16_t>(sample < 0 ? -level : level);
        }
    }
};

class Mixer {
public:
    ~Mixer() {
        // First of all, so that no event can reach a mixer that is half gone.
        SDL_DelEventWatch(HearOfLoss, this);
        if (!loader) return;
        // Ends the loader's thread and the audio callback before the sounds they use are freed.
        CloseDevice();
        voices.clear();
        banks.clear();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }

    // Does nothing when the device is open already. After a failure the loader stays null, and the
    // other methods carry on without sound.
    void Open() {
        if (loader) return;
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return Log::Info(Format("No sound: {0}", SDL_GetError()));
        OpenDevice();
        if (!loader) return SDL_QuitSubSystem(SDL_INIT_AUDIO);
        SDL_AddEventWatch(HearOfLoss, this);
    }

    void Post(std::string_view name) {
        SoundEvent* event = events.Find(name);
        if (!event) {
            // Each unknown name is logged once. With no events at all the constructor has already
            // spoken, so nothing is added here.
            if (!events.IsEmpty() && unknown.emplace(name).second)
                Log::Error(Format("There is no sound event \"{0}\"", name));
            return;
        }
        if (event->mute) isMuted[Index(*event->mute)] = true;
        if (event->unmute) isMuted[Index(*event->unmute)] = false;
        // What the event does to others comes before its own sound, so an event that stops its own
        // bus doesn't silence what it is about to start.
        if (!event->stop.empty()) Stop(event->stop, event->fade);
        if (SoundEvent* other = event->restart.empty() ? nullptr : events.Find(event->restart)) other->lastSound = -1;
        // Steps the other event on without playing it. This is what moves the order "turns", for
        // NextSound leaves that index as it is.
        if (SoundEvent* other = event->next.empty() ? nullptr : events.Find(event->next)) ++other->lastSound;
        if (event->mood) ChangeMood(*event->mood);
        if (!event->sounds.empty()) Play(*event);
        SetVolumes();
    }

    // Just queues the sounds and returns before they are decoded. Without events or without a
    // device it still reports success, so a silent game goes on as usual.
    BankResult LoadBank(const std::string& bank) {
        if (!events.IsEmpty() && !events.HasBank(bank)) return BankResult::UnknownBank;
        for (const auto& [name, event] : events.All()) {
            if (event.bank != bank || event.loop || !loader) continue;  // music is long: it is loaded when it is needed
            for (const std::string& sound : event.sounds) Load(bank, sound);
        }
        return BankResult::Success;
    }

    // Voices hold their sounds themselves, so what is playing is heard to its end.
    void UnloadBank(const std::string& bank) { banks.erase(bank); }

    void Suspend(bool suspend) {
        isSuspended = suspend;
        if (!loader) return;
        if (suspend)
            Mix_Pause(-1);
        else
            Mix_Resume(-1);
    }

    void SetVolume(Bus bus, float volume) {
        volumes[Index(bus)] = std::clamp(volume, 0.f, 1.f);
        SetVolumes();
    }

    void Update() {
        const double now = Now();
        // After a long pause at most a tenth of a second counts, so that fades don't jump to their
        // end.
        const auto seconds = static_cast<float>(std::min(now - lastUpdate, 0.1));
        lastUpdate = now;
        // Comes before the test for suspension, so a lost device is replaced even while the game
        // is suspended.
        if (isLost && now >= nextAttempt) ReplaceDevice(now);
        if (isSuspended || !loader) return;
        Duck(seconds);
        for (Voice& voice : voices) {
            if (voice.channel < 0)
                Begin(voice);
            else
                voice.gain = std::clamp(voice.gain + voice.fading * seconds, 0.f, 1.f);
        }
        // Drops voices that have faded out or ended, and waiting ones whose sound is missing.
        // Music and looped effects may wait for their sound as long as it takes; other effects may
        // not.
        std::erase_if(voices, [&](const Voice& voice) {
            const bool isGone = voice.fading < 0 && voice.gain <= 0;
            if (voice.channel >= 0 && isGone) Halt(voice);
            if (voice.channel >= 0) return isGone || !Mix_Playing(voice.channel);
            const bool isTooLate =
                voice.event->bus == Bus::Effects && !voice.event->loop && now - voice.asked > LatestEffect;
            return isGone || isTooLate || voice.sound->state == Sound::State::Missing;
        });
        SetVolumes();
    }

    std::vector<std::string> Playing() const {
        // Voices on their way out are left out, while those that still wait for their sound are
        // named.
        std::vector<std::string> names;
        for (const Voice& voice : voices) {
            if (voice.fading >= 0) names.push_back(voice.event->name);
        }
        return names;
    }

private:
    static std::size_t Index(Bus bus) { return static_cast<std::size_t>(bus); }

    void OpenDevice() {
        // Exactly this format, whatever the device likes: sounds are bent in it.
        if (Mix_OpenAudioDevice(44100, AUDIO_S16SYS, 2, 1024, nullptr, 0) != 0)
            return Log::Info(Format("No sound: {0}", Mix_GetError()));
        Mix_AllocateChannels(Channels);
        Mix_SetPostMix(Master::Mix, &master);
        // Made last, as its presence says that the device is open.
        loader = std::make_unique<Loader>();
    }

    void CloseDevice() {
        // Waits for the sound being decoded, which needs the open device. Voices stay in the list
        // without a channel, so Begin puts them on the next device.
        loader.reset();
        for (Voice& voice : voices) {
            if (voice.channel >= 0) Halt(voice);
            voice.channel = -1;
        }
        Mix_CloseAudio();
    }

    // It was unplugged, or the sound server has ended. Told on a thread of its own.
    static int HearOfLoss(void* self, SDL_Event* event) {
        // The id of an opened device is above 0. Only the flag is set here, since the rest of the
        // mixer belongs to the thread that calls Update.
        const bool isOurs = event->type == SDL_AUDIODEVICEREMOVED && event->adevice.which > 0;
        if (isOurs) static_cast<Mixer*>(self)->isLost = true;
        return 0;
    }

    // The lost one goes on unheard until there is another.
    void ReplaceDevice(double now) {
        nextAttempt = now + SecondsBetweenAttempts;
        SDL_AudioSpec format{.freq = 44100, .format = AUDIO_S16SYS, .channels = 2, .samples = 1024};
        // A trial: the old device is given up only after another one could be opened.
        const SDL_AudioDeviceID found = SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0);
        if (found == 0) return;
        SDL_CloseAudioDevice(found);
        // Cleared before the new device is opened, so that a loss reported from then on isn't
        // wiped out.
        isLost = false;
        CloseDevice();
        OpenDevice();
        if (!loader) isLost = true;
        // The old loader took its queue with it, so sounds that are still Loading have to be
        // queued again.
        for (const auto& [name, known] : sounds) {
            const std::shared_ptr<Sound> sound = known.lock();
            if (loader && sound && sound->state == Sound::State::Loading) loader->Add(sound);
        }
    }

    // Finds a sound that some bank or voice still holds before loading it anew, so banks share it.
    // Needs a loader. A missing sound is remembered too, and not searched for again while its bank
    // holds it.
    std::shared_ptr<Sound> Load(const std::string& bank, const std::string& name) {
        std::shared_ptr<Sound> sound = sounds[name].lock();
        if (!sound) {
            sound = std::make_shared<Sound>();
            for (const char* ending : {".wav", ".ogg"}) {
                if (sound->path.empty()) sound->path = Resources::FileOf("Sounds/" + name + ending);
            }
            if (sound->path.empty()) {
                Log::Error(Format("The sound \"{0}\" is missing", name));
                sound->state = Sound::State::Missing;
            } else {
                loader->Add(sound);
            }
            sounds[name] = sound;
        }
        banks[bank].insert(sound);
        return sound;
    }

    void Play(SoundEvent& event) {
        if (!loader) return;
        const double now = Now();
        const std::vector<std::string>& choice = event.SoundsIn(mood);
        if (event.bus == Bus::Music) {
            // Two screens may share their music, which then plays on from one to the other.
            const auto same = std::ranges::find_if(voices, [&](const Voice& voice) {
                return voice.event->bus == Bus::Music && std::ranges::count(choice, voice.name) > 0;
            });
            // Sends all music out, the shared voice as well; that one is then turned round and
            // rises from its present gain. Reversing these steps would fade it out.
            Stop("music", event.fade);
            if (same != voices.end()) {
                same->event = &event;
                same->fading = event.fade > 0 ? 1 / event.fade : 1e9f;
                return;
            }
        } else if (now - event.lastStart < event.gap) {
            return;
        }
        event.lastStart = now;
        event.lastSound = NextSound(event, static_cast<int>(choice.size()));
        const std::string& sound = choice[static_cast<std::size_t>(event.lastSound) % choice.size()];
        Voice voice{&event, sound, Load(event.bank, sound), now};
        if (event.fade > 0) voice.gain = 0, voice.fading = 1 / event.fade;
        // Starts at once if the sound is ready; otherwise Update tries again each time.
        Begin(voices.emplace_back(std::move(voice)));
    }

    // The music that plays changes with the mood, if it has another sound for that.
    void ChangeMood(const std::string& to) {
        // The same mood again changes nothing. Otherwise the music's event is played anew, which
        // keeps the voice if its sound is also in the new list.
        if (std::exchange(mood, to) == to) return;
        const auto music = std::ranges::find_if(
            voices, [](const Voice& voice) { return voice.event->bus == Bus::Music && voice.fading >= 0; });
        if (music != voices.end()) Play(*music->event);
    }

    // "rising" climbs one by one and stays on the last sound. The others begin at random; "turns"
    // then stays where it is until "next" moves it.
    static int NextSound(const SoundEvent& event, int count) {
        if (event.order == Order::Rising) return std::min(event.lastSound + 1, count - 1);
        if (event.lastSound < 0) return Random::Cosmetic().Int(0, count);
        if (event.order == Order::Turns || count == 1) return event.lastSound;
        const int other = Random::Cosmetic().Int(0, count - 1);
        // Skips the last sound, so none comes twice running: after sound 2 of four, a draw of 0, 1
        // or 2 becomes 0, 1 or 3.
        return other < event.lastSound ? other : other + 1;
    }

    void Begin(Voice& voice) {
        if (voice.sound->state != Sound::State::Ready) return;
        // One whose sound has ended belongs to its voice until the next update.
        int channel = 0;
        while (channel < Channels && (Mix_Playing(channel) || std::ranges::count(voices, channel, &Voice::channel)))
            ++channel;
        // No channel is free, so the voice stays without one and is tried again at the next
        // update.
        if (channel == Channels) return;
        if (voice.event->pitch > 0) {
            const float pitch = voice.event->pitch;
            // The voice gets a copy of its own, so the shared sound keeps its speed.
            voice.sound = Bend(*voice.sound, 1 + Random::Cosmetic().Float(-pitch, pitch));
        }
        voice.channel = channel;
        Mix_Volume(channel, VolumeOf(voice));
        if (const auto phrases = static_cast<std::size_t>(std::max(voice.event->phrases, 0)); phrases > 0) {
            const std::span samples(voice.sound->chunk->abuf, voice.sound->chunk->alen);
            // In bytes, but cut to whole frames so that the sides don't swap: 4000 bytes in 3
            // phrases give 333 frames, or 1332 bytes, and phrase 2 begins at 2664. At least one
            // frame, as Halt divides by it.
            const std::size_t phrase = std::max<std::size_t>(samples.size() / 4 / phrases, 1) * 4;
            voice.reader = std::make_unique<Reader>(samples, phrase, nextPhrases[voice.name] * phrase);
            // Registered before the channel plays, so that even the first block comes from the
            // right place.
            Mix_RegisterEffect(channel, Reader::Read, nullptr, voice.reader.get());
        }
        if (Mix_PlayChannel(channel, voice.sound->chunk, voice.event->loop ? -1 : 0) < 0) {
            Mix_UnregisterAllEffects(channel);
            voice.channel = -1;
        } else if (isSuspended) {
            Mix_Pause(channel);
        }
    }

    // The channel must be a real one. It is halted first, so the Reader's place no longer moves
    // while it is read.
    void Halt(const Voice& voice) {
        Mix_HaltChannel(voice.channel);
        if (!voice.reader) return;
        // A phrase that had hardly begun comes again, but never the one with which it began this time.
        const auto& [samples, phrase, place] = *voice.reader;
        // Rounds to the nearest phrase: with four phrases of 1000 bytes, place 2400 gives 2, 2600
        // gives 3 and 3700 wraps to 0.
        const std::size_t phrases = samples.size() / phrase, nearest = (place + phrase / 2) / phrase % phrases;
        std::size_t& next = nextPhrases[voice.name];
        next = nearest == next ? (next + 1) % phrases : nearest;
    }

    // Music makes way, a little for every effect and more for the important ones, and comes back when they have been
    // heard.
    void Duck(float seconds) {
        constexpr float Down = 0.2f, Up = 2;  // in so many seconds
        float wanted = 1;
        for (const Voice& voice : voices) {
            const bool isHeard = voice.channel >= 0 && VolumeOf(voice) > 0;
            if (isHeard && voice.event->bus == Bus::Effects) wanted = std::min(wanted, voice.event->duck);
        }
        ducked = std::clamp(wanted, ducked - seconds / Down, ducked + seconds / Up);
    }

    // A bus, or the sounds of one event.
    void Stop(const std::string& what, float fade) {
        const std::optional<Bus> bus = BusNamed(what);
        for (Voice& voice : voices) {
            if (bus ? voice.event->bus != *bus : voice.event->name != what) continue;
            // With a fade of 2 the gain falls by 0.5 a second. Without one, or before the voice
            // has a channel, it is gone at the next update.
            voice.fading = fade > 0 && voice.channel >= 0 ? -1 / fade : -1e9f;
            if (voice.channel < 0) voice.gain = 0;
        }
    }

    int VolumeOf(const Voice& voice) const {
        const std::size_t bus = Index(voice.event->bus);
        const float ducking = voice.event->bus == Bus::Music ? ducked : 1;
        const float volume = isMuted[bus] ? 0 : volumes[bus] * voice.event->volume * voice.gain * ducking;
        // Halved for the headroom: a bus at 0.8 and a gain of 0.5 give 0.4 * 128 / 2, cut to 25.
        return static_cast<int>(std::clamp(volume, 0.f, 1.f) * MIX_MAX_VOLUME / Headroom);
    }

    void SetVolumes() const {
        for (const Voice& voice : voices) {
            if (voice.channel >= 0) Mix_Volume(voice.channel, VolumeOf(voice));
        }
    }

    EventTable events;
    std::set<std::string, std::less<>> unknown;
    float volumes[2] = {1, 1};
    bool isMuted[2] = {};
    bool isSuspended = false;
    double lastUpdate = 0;
    float ducked = 1;  // what is left of the music
    Master master;
    std::string mood;
    std::map<std::string, std::size_t> nextPhrases;  // with which pieces go on that have stopped

    // Finds sounds by name without keeping them alive; banks and voices do that.
    std::map<std::string, std::weak_ptr<Sound>> sounds;
    std::map<std::string, std::set<std::shared_ptr<Sound>>> banks;
    std::vector<Voice> voices;
    std::atomic<bool> isLost = false;  // the device
    double nextAttempt = 0;
    std::unique_ptr<Loader> loader;  // there while the device is open
};

std::optional<Mixer> mixer;

// Making the mixer reads the events but opens no device. An event posted before Start can thus
// still set mutes, mood and turns, though nothing plays.
Mixer& Current() {
    if (!mixer) mixer.emplace();
    return *mixer;
}

std::vector<std::function<void()>> answers;

}  // namespace

void Start() {
    Current().Open();
}

void End() {
    mixer.reset();
    answers.clear();
}

void Pump() {
    if (mixer) mixer->Update();
    // The list is emptied before the calls, so an answer that asks for another bank adds to the
    // next round and not to the list being walked. One that throws doesn't keep the others from
    // their turn.
    for (const auto& answer : std::exchange(answers, {})) {
        try {
            answer();
        } catch (const std::exception& exception) {
            Log::Exception(exception);
        }
    }
}

void PostEvent(std::string_view name, std::uint64_t) {
    Current().Post(name);
}

const char* NameOf(BankResult result) {
    return result == BankResult::Success ? "Success" : "UnknownBank";
}

void LoadBankAsync(std::string name, BankLoaded done) {
    const BankResult result = Current().LoadBank(name);
    static std::uint32_t handle = 0;
    // The bank is already dealt with here, but the caller hears of it from the next Pump, never
    // from inside this call. Numbers are used up only by requests with an answer.
    if (done) answers.push_back([=, bank = std::move(name), number = ++handle] { done(bank, number, result); });
}

BankResult LoadBank(const std::string& name) {
    return Current().LoadBank(name);
}

void UnloadBank(const std::string& name) {
    if (mixer) mixer->UnloadBank(name);  // it may have ended before the objects that unload
}

void Suspend() {
    Current().Suspend(true);
}

void Wake() {
    Current().Suspend(false);
}

void SetVolume(Bus bus, float volume) {
    Current().SetVolume(bus, volume);
}

std::vector<std::string> Playing() {
    // Doesn't make a mixer just to find that nothing plays.
    return mixer ? mixer->Playing() : std::vector<std::string>{};
}

}  // namespace Engine::Audio
