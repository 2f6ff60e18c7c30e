#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

// All sound is asked for by the name of an event; what an event does is written in the content ("Sounds/Events.json").
// Without a sound device, and in runs without a window, everything succeeds and nothing is heard.
namespace Engine::Audio {

void Start();  // opens the sound device; before that all is silent
void End();
void Pump();  // once a frame

void PostEvent(std::string_view name, std::uint64_t emitter = 0);  // all sound comes from the middle, whoever emits it

enum class BankResult { Success, UnknownBank };
const char* NameOf(BankResult result);

// A bank is a part of the events whose sounds are loaded together. The answer comes in a later frame.
using BankLoaded = std::function<void(const std::string& bank, std::uint32_t handle, BankResult result)>;
void LoadBankAsync(std::string name, BankLoaded done = {});
BankResult LoadBank(const std::string& name);
void UnloadBank(const std::string& name);  // what still sounds from it plays on

void Suspend();
void Wake();

enum class Bus { Effects, Music };
void SetVolume(Bus bus, float volume);  // 0 to 1

// The events that sound now, also those that are muted, in the order of their start.
std::vector<std::string> Playing();

}  // namespace Engine::Audio
