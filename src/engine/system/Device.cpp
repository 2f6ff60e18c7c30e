#include "engine/system/Device.h"

#include <ctime>
#include <thread>

#include <SDL.h>
#include <unistd.h>

#include "engine/drawing/Window.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"

namespace Engine {
namespace {

std::unique_ptr<Device>& Slot() {
    static std::unique_ptr<Device> device = std::make_unique<Device>();
    return device;
}

}  // namespace

Device& Device::Current() {
    return *Slot();
}

void Device::Use(std::unique_ptr<Device> device) {
    Slot() = std::move(device);
}

std::string Device::Language() const {
    const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locales(SDL_GetPreferredLocales(), &SDL_free);
    if (!locales || !locales->language) return "en";
    return locales->country ? Format("{0}-{1}", locales->language, locales->country) : locales->language;
}

std::int64_t Device::MemoryAvailable() const {
    return std::int64_t{sysconf(_SC_AVPHYS_PAGES)} * sysconf(_SC_PAGESIZE);
}

double Device::SecondsSinceStart() const {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

int Device::MeasureSpeed() const {
    const unsigned cores = std::thread::hardware_concurrency();
    return cores >= 4 ? 3 : cores >= 2 ? 2 : 1;
}

void Device::KeepAwake(bool awake) {
    if (awake)
        SDL_DisableScreenSaver();
    else
        SDL_EnableScreenSaver();
}

void Device::SetResolution(int width, int height) {
    Window::SetResolution(width, height);
}

void Device::Schedule(const Notification& notification) {
    scheduled.push_back(notification);
    Log::Info(Format("Notification \"{0}\" in {1} s: {2} - {3}", notification.type, notification.seconds,
                     notification.title, notification.message));
}

void Device::CancelNotification(const std::string& id) {
    std::erase_if(scheduled, [&](const Notification& one) { return id.empty() || one.id == id; });
}

}  // namespace Engine
