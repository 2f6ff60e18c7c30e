// Visits the map over and over, in a small window: bench_visits [VISITS]. It ends with 1 when memory kept growing, the
// map wanted more than its budget of pictures, or something was logged as an error.
#include <cstdio>

#include "../Processes.h"
#include "engine/drawing/AtlasPage.h"
#include "engine/objects/Scene.h"
#include "engine/system/Log.h"
#include "services/SceneLoader.h"
#include "services/SystemInitializer.h"

namespace {

constexpr double LargestGrowth =
    8;  // MB, from the first half of the visits to the second; the driver alone swings by 5
constexpr float FrameLength = 0.05f;

double Pictures() {
    return double(Engine::AtlasPage::BytesLoaded()) / 1e6;
}

// Gives the pictures that were there when the loading screen began to go.
double GoTo(const std::string& scene) {
    SceneLoader::LoadScene(scene, "LoadingMap");
    while (SceneLoader::IsLoading()) Engine::Game::Frame(FrameLength);
    const double ready = Pictures();
    Engine::Game::Frames(30, FrameLength);
    return ready;
}

}  // namespace

int main(int count, char** words) {
    const int visits = count > 1 ? std::atoi(words[1]) : 50;
    char folder[] = "/tmp/bench-XXXXXX";
    if (!mkdtemp(folder)) return 1;
    Engine::Game::AddStartup(SystemInitializer::OnRuntimeMethodLoad);
    Engine::Game::AddStartup(TemplateInitializer::OnRuntimeLoad);
    // Every screen up to 1080 x 1920 takes the same pictures.
    Engine::Game::Start({.headless = false, .width = 240, .height = 426, .dataFolder = folder});
    const Engine::Log::Capture log;
    Engine::LoadScene("Launch");
    while (Engine::ActiveScene()->Name() != "Home" || SceneLoader::IsLoading()) Engine::Game::Frame(FrameLength);

    // The graphics driver frees what it was given back when it likes, so of each half the least counts.
    double least[] = {INFINITY, INFINITY}, most = 0;
    for (int visit = 1; visit <= visits; visit++) {
        const double ready = GoTo("Map"), shown = Pictures();
        most = std::max(most, shown);
        GoTo("Home");
        double& ofHalf = least[visit > visits / 2];
        if (visit > 2) ofHalf = std::min(ofHalf, Memory());
        if (visit > 1 && visit % 10) continue;
        std::printf(
            "Visit %d: pictures of %.0f MB behind the loading screen, %.0f on the map, %.0f after it; %.1f MB in all\n",
            visit, ready, shown, Pictures(), Memory());
    }
    const double growth = least[1] - least[0];
    std::printf("Memory grew by %.1f MB\n", growth);
    const bool isSound = growth < LargestGrowth && most * 1e6 <= Engine::AtlasPage::Budget && !log.Errors();
    Engine::Game::End();
    Engine::Files::Delete(folder);
    return isSound ? 0 : 1;
}
