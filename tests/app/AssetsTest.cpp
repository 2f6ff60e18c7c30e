// All authored content: every file can be read, every reference leads somewhere, every class, member and text exists.
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "engine/Game.h"
#include "engine/animation/StateMachine.h"
#include "engine/content/Resources.h"
#include "engine/objects/Life.h"
#include "engine/objects/Scene.h"
#include "engine/register/JsonText.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"
#include "flow/uikit/UIAnimations.h"
#include "flow/uikit/texts/LocalizedText.h"
#include "services/state/LocalizationManager.h"

namespace {

using namespace Engine;

class Assets : public testing::Test {
protected:
    void SetUp() override {
        Game::ResetAll();
        Resources::SetFolders(Resources::ShippedFolders());
    }
    void TearDown() override { Game::ResetAll(); }

    void CheckTexts(const std::string& path, const SceneObject* root) {
        for (const LocalizedText* text : root->GetAllInChildren<LocalizedText>(true)) {
            if (text->Key().empty()) continue;
            EXPECT_TRUE(LocalizationManager::Instance()->HasKey(text->Key()))
                << path << ": " << text->Name() << " shows the text " << text->Key() << ", which nobody has written";
        }
    }
    // Who waits for a panel to be shown would wait for ever.
    void CheckPanels(const std::string& path, const SceneObject* root) {
        for (const UIAnimations* panel : root->GetAllInChildren<UIAnimations>(true)) {
            const StateMachine* machine = panel->MyController();
            const StateGraph* graph = machine ? machine->Graph() : nullptr;
            EXPECT_TRUE(graph && !graph->layers.empty() &&
                        graph->layers[0].states.Find(UIAnimations::SHOW_TRIGGER_NAME))
                << path << ": " << panel->Name() << " has no state that shows it";
        }
    }
};

TEST_F(Assets, CanAllBeReadWithoutAComplaint) {
    const Log::Capture log;
    int read = 0;
    for (const std::string& path : Resources::List("")) {
        const std::string file = Resources::FileOf(path + ".json");
        if (file.empty() || file.find("/assets/") == std::string::npos) continue;
        if (path.starts_with("Sounds/") || path.starts_with("LevelSources/") || path == "Layers") continue;
        const Json json = ParseJson(Files::ReadText(file).value_or(""));
        read++;
        if (path.starts_with("Scenes/")) {
            std::vector<SceneObject*> roots;
            EXPECT_TRUE(ReadScene(path.substr(7), roots)) << path;
            for (SceneObject* root : roots) CheckTexts(path, root), CheckPanels(path, root);
            for (SceneObject* root : roots) Life::FreeTemplate(root);
        } else if (json.contains("class")) {
            EXPECT_TRUE(Load<Asset>(path)) << path;
        } else if (json.contains("components") || json.contains("children") || json.contains("extends")) {
            const SceneObject* tree = LoadTemplate(path);
            EXPECT_TRUE(tree) << path;
            if (tree) CheckTexts(path, tree), CheckPanels(path, tree);
        }
    }
    EXPECT_GT(read, 100);
    EXPECT_EQ(log.Errors(), 0);
}

}  // namespace
