/*
 * Splits time into periods of equal length and takes at most one screenshot in each, named by the
 * period's number and by what is being played.
 */
#include "devtools/automation/PictureSeries.h"

#include "engine/Time.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Scene.h"
#include "engine/system/Files.h"
#include "engine/system/Format.h"
#include "services/state/PellwynBlackboard.h"
#include "story/chapters/ChapterSequencePlayer.h"
#include "story/map/MapFSM.h"

namespace {

std::string Subject() {
    const std::string scene = Engine::ActiveScene() ? Engine::ActiveScene()->Name() : "Start";
    if (scene == "Game") return Engine::Format("Game-{0}", PellwynBlackboard::Instance()->NextLevelRealIndex());
    const MapFSM* map = MapFSM::Instance();
    const SequenceBaseGraph* day = map ? map->chapterSequencePlayer->CurrentGraph() : nullptr;
    if (!day) return scene;
    const SequenceBaseGraph* cutScene = map->animationsSequencePlayer->CurrentGraph();
    return cutScene ? "Story-" + day->Name() + "-" + cutScene->Name() : "Map-" + day->Name();
}

}  // namespace

PictureSeries::PictureSeries(std::string folder, double every, std::string word)
    : folder(std::move(folder)), every(every), word(std::move(word)) {
    // The parameter of the same name has already been moved from, so the member must be named
    // through this.
    Engine::Files::MakeFolder(this->folder);
}

void PictureSeries::BeforeFrame() {
    // With every at 0.5, a time of 20.7 gives 41, and so does each frame until 21.0.
    const int number = int(Engine::Time::NowExact() / every);
    if (std::exchange(last, number) == number) return;
    const std::string name = Engine::Format("{0:D5}-{1}.png", number, Subject());
    // The number is already stored, so a name without the word uses up its period.
    if (name.find(word) != std::string::npos) Engine::Window::Screenshot(Engine::Files::Join(folder, name));
}
