#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "services/sound/SoundEvents.h"

// Plays all sound of the game and keeps the player's two switches. Made from the template "SoundManager".
class SoundManager : public Engine::Component {
public:
    static constexpr const char* PLAYER_PREFS_KEY_SFX_ENABLED = "SoundManager_sfxEnabled";
    static constexpr const char* PLAYER_PREFS_KEY_MUSIC_ENABLED = "SoundManager_musicEnabled";

    // None only when the template is missing.
    static SoundManager* Instance();
    // The same as PlaySound on the instance, if there is one.
    static void Play(const std::string& soundId);

    virtual void Init();
    virtual void EnableSFX(bool enable);
    virtual void EnableMusic(bool enable);
    // One of the SoundEvents, or any other name of an event.
    virtual void PlaySound(const std::string& soundId) = 0;
    virtual void PlayMusic(const std::string& musicId) = 0;

    bool SfxEnabled() const { return sfxEnabled; }
    bool MusicEnabled() const { return musicEnabled; }

private:
    bool sfxEnabled = true;
    bool musicEnabled = true;

    BOOST_DESCRIBE_CLASS(SoundManager, (Engine::Component), (), (), ())
};

// Plays through the engine's audio. What is asked for before the default bank has loaded is played then.
class WWiseSoundManager : public SoundManager {
public:
    static constexpr const char* SOUND_ID_ENABLE_SFX = "EffectsOn";
    static constexpr const char* SOUND_ID_DISABLE_SFX = "EffectsOff";
    static constexpr const char* SOUND_ID_ENABLE_MUSIC = "MusicOn";
    static constexpr const char* SOUND_ID_DISABLE_MUSIC = "MusicOff";

    void Init() override;
    void EnableSFX(bool enable) override;
    void EnableMusic(bool enable) override;
    void PlaySound(const std::string& soundId) override;
    void PlayMusic(const std::string& musicId) override;

    void LoadBankAsync(const std::string& bankName, Engine::Action onDone = {},
                       Engine::Callback<const std::string&> onFail = {});
    void LoadBank(const std::string& name);
    void UnloadBank(const std::string& bankName);

    void OnApplicationPause(bool paused) override;
    void OnDestroy() override;

private:
    void OnReady();
    void Send(const std::string& eventName);

    std::string defaultSoundBank;
    std::map<std::string, std::uint32_t> bankInfo;  // the loaded banks' handles by their names
    std::vector<std::string> pendingSounds;
    bool wwiseInitialized = false;

    BOOST_DESCRIBE_CLASS(WWiseSoundManager, (SoundManager), (), (), (defaultSoundBank))
};
