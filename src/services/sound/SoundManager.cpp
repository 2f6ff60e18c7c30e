/*
 * Plays sound through Engine::Audio behind one SoundManager, which is made from a template when
 * first asked for. WWiseSoundManager::Init starts loading the default bank; until that is done,
 * Send collects event names in pendingSounds. OnReady then opens the way, sends what has waited
 * and restores the player's two switches. Instance itself does not call Init.
 */
#include "services/sound/SoundManager.h"

#include "engine/Game.h"
#include "engine/content/Resources.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Audio.h"
#include "engine/system/Log.h"
#include "engine/system/Settings.h"
#include "services/PellwynTools.h"

REGISTER_CLASS(SoundManager)
REGISTER_CLASS(WWiseSoundManager)

namespace {

Engine::Ref<SoundManager> instance;

}  // namespace

SoundManager* SoundManager::Instance() {
    // While the game is ending no new manager is made, so the result can be null then too.
    if (instance || Engine::Game::IsEnding()) return instance;
    const auto* source = Engine::Load<SoundManager>("SoundManager");
    if (!source) {
        Engine::Log::Error("[SoundManager] The template \"SoundManager\" is missing");
        return nullptr;
    }
    instance = Engine::Instantiate(source);
    instance->Host()->SetName("SoundManager");
    // Without this the manager would go with the scene in which it was first asked for.
    Engine::KeepAcrossScenes(instance->Host());
    return instance;
}

void SoundManager::Play(const std::string& soundId) {
    if (SoundManager* manager = Instance()) manager->PlaySound(soundId);
}

void SoundManager::Init() {
    // A new installation has no saved value, and the default of 1 turns both switches on. The
    // calls are virtual, so WWiseSoundManager also posts the matching events here.
    EnableSFX(Engine::Settings::GetInt(PLAYER_PREFS_KEY_SFX_ENABLED, 1) == 1);
    EnableMusic(Engine::Settings::GetInt(PLAYER_PREFS_KEY_MUSIC_ENABLED, 1) == 1);
}

void SoundManager::EnableSFX(bool enable) {
    sfxEnabled = enable;
    Engine::Settings::SetInt(PLAYER_PREFS_KEY_SFX_ENABLED, enable);
    Engine::Settings::Flush();
}

void SoundManager::EnableMusic(bool enable) {
    musicEnabled = enable;
    Engine::Settings::SetInt(PLAYER_PREFS_KEY_MUSIC_ENABLED, enable);
    Engine::Settings::Flush();
}

void WWiseSoundManager::Init() {
    bankInfo.clear();
    LoadBankAsync(defaultSoundBank, {this, &WWiseSoundManager::OnReady},
                  [](const std::string& error) { Engine::Log::Error(error); });
}

void WWiseSoundManager::OnReady() {
    // Has to come before PlayMusic, or Send would put the opening music into the queue as well.
    wwiseInitialized = true;
    PlayMusic(SoundEvents::MUSIC_INIT);
    // The exchange empties the member before the loop, which walks over a list of its own.
    for (const std::string& eventName : std::exchange(pendingSounds, {})) Send(eventName);
    // The switches come last, so that a saved "off" reaches the audio after the opening music and
    // the waiting sounds.
    SoundManager::Init();
}

void WWiseSoundManager::EnableSFX(bool enable) {
    SoundManager::EnableSFX(enable);
    // Send does not look at sfxEnabled: the silence has to come from this event, and other sounds
    // are still posted.
    PlaySound(enable ? SOUND_ID_ENABLE_SFX : SOUND_ID_DISABLE_SFX);
}

void WWiseSoundManager::EnableMusic(bool enable) {
    SoundManager::EnableMusic(enable);
    PlayMusic(enable ? SOUND_ID_ENABLE_MUSIC : SOUND_ID_DISABLE_MUSIC);
}

void WWiseSoundManager::PlaySound(const std::string& soundId) {
    Send(PellwynTools::GetSoundEvent(soundId));
}
void WWiseSoundManager::PlayMusic(const std::string& musicId) {
    Send(PellwynTools::GetSoundEvent(musicId));
}

void WWiseSoundManager::Send(const std::string& eventName) {
    if (wwiseInitialized) {
        Engine::Audio::PostEvent(eventName, std::uint64_t(Host()->InstanceId()));
    } else {
        pendingSounds.push_back(eventName);
    }
}

void WWiseSoundManager::LoadBankAsync(const std::string& bankName, Engine::Action onDone,
                                      Engine::Callback<const std::string&> onFail) {
    // The manager may be destroyed before the bank is loaded; then neither callback is called.
    const Engine::Ref<WWiseSoundManager> self = this;
    Engine::Audio::LoadBankAsync(
        PellwynTools::GetSoundEvent(bankName),
        [self, onDone, onFail](const std::string& bank, std::uint32_t handle, Engine::Audio::BankResult result) {
            if (!self) return;
            if (result == Engine::Audio::BankResult::Success) {
                self->bankInfo[bank] = handle;
                onDone();
            } else {
                onFail("[" + self->Class().shortName + "] Error loading bank: " + bank + " -- " +
                       Engine::Audio::NameOf(result));
            }
        });
}

// Takes the name as it is, without GetSoundEvent, and makes no entry in bankInfo.
void WWiseSoundManager::LoadBank(const std::string& name) {
    Engine::Audio::LoadBank(name);
}

void WWiseSoundManager::UnloadBank(const std::string& bankName) {
    // Resolved as in LoadBankAsync, so that loading and unloading speak of the same bank.
    const std::string name = PellwynTools::GetSoundEvent(bankName);
    Engine::Audio::UnloadBank(name);
    bankInfo.erase(name);
}

void WWiseSoundManager::OnApplicationPause(bool paused) {
    if (paused) {
        Engine::Audio::Suspend();
    } else {
        Engine::Audio::Wake();
    }
}

void WWiseSoundManager::OnDestroy() {
    if (!defaultSoundBank.empty()) UnloadBank(defaultSoundBank);
}
