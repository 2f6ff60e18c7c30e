// All authored content, bundles included: every file can be read, every reference leads somewhere, every class, member
// and text exists, clips fit what they move, and nobody waits for a state that never comes.
#include <gtest/gtest.h>

#include <boost/mp11/algorithm.hpp>
#include <nlohmann/json.hpp>
#include <set>

#include "board/grid/ConfigurationSets.h"
#include "elements/powerups/AbstractPowerUp.h"
#include "engine/Game.h"
#include "engine/animation/ClipBinding.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/StateMachine.h"
#include "engine/content/Bundle.h"
#include "engine/content/ContentFile.h"
#include "engine/content/Resources.h"
#include "engine/content/SceneFile.h"
#include "engine/drawing/Layers.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/Life.h"
#include "engine/register/JsonText.h"
#include "engine/system/Audio.h"
#include "engine/system/Files.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "flow/economy/RewardsConfig.h"
#include "flow/popups/level/BoostersDisplayer.h"
#include "flow/uikit/texts/LocalizedText.h"
#include "services/PellwynTools.h"
#include "services/state/LocalizationManager.h"

namespace {

using namespace Engine;

class Assets : public testing::Test {
protected:
    struct Placed {
        std::string path;  // of the file
        SceneObject* object;
    };

    void SetUp() override {
        Game::ResetAll();
        Resources::SetFolders(Resources::ShippedFolders());
        ReadWhatIsNew();  // before any bundle is open, as in the game
        OpenBundles();
        ReadWhatIsNew();
    }
    void TearDown() override {
        EXPECT_EQ(log.Errors(), 0);
        for (SceneObject* root : sceneRoots) Life::FreeTemplate(root);
        bundles.clear();
        Game::ResetAll();
    }

    void OpenBundles() {
        const std::string server = Files::Join(Files::FolderOf(Resources::ShippedFolders().front()), "server");
        for (const std::string& group : Files::List(server)) {
            if (!Files::FolderExists(Files::Join(server, group))) continue;
            for (const std::string& name : Files::List(Files::Join(server, group))) {
                bundles.push_back(Bundle::Open(Files::Join(server, group + "/" + name), false));
            }
        }
    }

    void ReadWhatIsNew() {
        for (const std::string& path : Resources::List("")) {
            const ContentFile file = ContentFile::Find(path + ".json");
            if (!file || file.path.starts_with(Resources::ShippedFolders().front()) || files.contains(path)) continue;
            if (path.starts_with("Sounds/") || path.starts_with("LevelSources/") || path == "Layers") continue;
            const Json& json = files[path] = ParseJson(file.Read().value_or(""));
            if (path.starts_with("Scenes/")) {
                std::vector<SceneObject*> roots;
                EXPECT_TRUE(ReadScene(path.substr(7), roots)) << path;
                for (SceneObject* root : roots) AddObjects(path, sceneRoots.emplace_back(root));
            } else if (json.contains("class")) {
                EXPECT_TRUE(Load<Asset>(path)) << path;
            } else if (json.contains("components") || json.contains("children") || json.contains("extends")) {
                SceneObject* tree = LoadTemplate(path);
                EXPECT_TRUE(tree) << path;
                if (tree) AddObjects(path, tree);
            }
        }
    }
    void AddObjects(const std::string& path, SceneObject* object) {
        objects.push_back({path, object});
        for (SceneObject* child : object->Children()) AddObjects(path, child);
    }

    Log::Capture log;
    std::vector<std::unique_ptr<Bundle>> bundles;
    std::map<std::string, Json> files;
    std::vector<Placed> objects;
    std::vector<SceneObject*> sceneRoots;
};

void CheckReferences(const std::string& path, const Json& json) {
    if (!json.is_structured()) return;
    if (const std::string named = json.is_object() ? json.value("assetGUID", "") : ""; !named.empty()) {
        EXPECT_TRUE(Resources::Exists(named) || Load<Object>(named)) << path << " refers to the missing " << named;
    }
    for (const Json& one : json) CheckReferences(path, one);
}

// An event that doesn't exist is an error in the log.
void PostSounds(const Json& json) {
    if (!json.is_structured()) return;
    const auto post = [](const Json& name) {
        if (name.is_string() && name != "") Audio::PostEvent(PellwynTools::GetSoundEvent(name.get<std::string>()));
    };
    if (json.is_array() && json.size() == 3 && (json[1] == "SendSoundEvent" || json[1] == "PlayMusic")) post(json[2]);
    for (const char* member : {"sound", "soundEventClick", "showEventSound", "hideEventSound"}) {
        if (json.contains(member)) post(json[member]);
    }
    for (const Json& one : json) PostSounds(one);
}

TEST_F(Assets, NameOnlyWhatExists) {
    EXPECT_GT(files.size(), 100u);
    EXPECT_FALSE(bundles.empty());
    for (const auto& [path, json] : files) {
        CheckReferences(path, json);
        PostSounds(json);
    }
    for (const auto& [path, object] : objects) {
        for (const LocalizedText* text : object->GetAll<LocalizedText>()) {
            EXPECT_TRUE(text->Key().empty() || LocalizationManager::Instance()->HasKey(text->Key()))
                << path << ": " << text->Name() << " shows the text " << text->Key() << ", which nobody has written";
        }
        for (const Renderer* renderer : object->GetAll<Renderer>()) {
            EXPECT_GE(SortingLayerIndex(renderer->SortingLayer()), 0) << path << ": " << renderer->SortingLayer();
        }
    }
}

std::vector<const Clip*> ClipsPlayedOn(const SceneObject& object) {
    std::vector<const Clip*> clips;
    for (const ClipPlayer* player : object.GetAll<ClipPlayer>()) {
        for (const ClipState* state : player->States()) clips.push_back(state->Clip());
    }
    for (const StateMachine* machine : object.GetAll<StateMachine>()) {
        if (!machine->Graph()) continue;
        for (const MachineLayer& layer : machine->Graph()->layers) {
            for (const auto& [name, state] : layer.states) clips.push_back(state.clip);
        }
    }
    return clips;
}

// Tracks of children that an object lacks are passed over, so a misspelt one would never be noticed.
TEST_F(Assets, ClipsMoveAndCallWhatIsThere) {
    std::map<const Clip*, std::vector<SceneObject*>> players;
    std::vector<SceneObject*> anything;
    for (const auto& [path, object] : objects) {
        anything.push_back(object);
        for (const Clip* clip : ClipsPlayedOn(*object)) players[clip].push_back(object);
    }
    for (const auto& [path, json] : files) {
        const Clip* clip = json.contains("class") ? Load<Clip>(path) : nullptr;
        if (!clip) continue;
        // Of the clips that only code plays, it isn't known where.
        const bool isPlaced = players.contains(clip);
        const std::vector<SceneObject*>& hosts = isPlaced ? players[clip] : anything;
        for (SceneObject* host : hosts) {
            if (isPlaced) ClipBinding(*host, *clip);  // complains of missing members
        }
        std::set<std::string> children;
        for (const ClipTrack& track : clip->Tracks()) children.insert(track.path);
        for (const std::string& child : children) {
            const auto has = [&](const SceneObject* host) { return child.empty() || host->Find(child); };
            EXPECT_TRUE(std::ranges::any_of(hosts, has)) << path << " moves " << child << ", which nobody has";
        }
        for (const ClipEvent& event : clip->Events()) {
            const auto knows = [&](const ClassInfo* type) { return type->FindOperation(event.operation) != nullptr; };
            const auto hears = [&](const SceneObject* host) {
                return std::ranges::any_of(host->Components(), knows, [](Component* one) { return &one->Class(); });
            };
            EXPECT_TRUE(isPlaced ? std::ranges::any_of(hosts, hears) : std::ranges::any_of(Register::Classes(), knows))
                << path << " calls " << event.operation << ", which nobody hears";
        }
    }
}

TEST_F(Assets, EveryStateThatCodeWaitsForCanBeReached) {
    // A panel is known by its name or by a component.
    const std::pair<std::string, std::vector<std::string>> panels[] = {
        {"UIAnimations", {"Show"}},
        {"UICurtain", {"Show", "Hide"}},
        {"DialogSelectOptionsPopup", {"Show", "Hide"}},
        {"AllTasksCompletedPopup", {"Show", "Exit"}},
        {"UITaskCompletedPopup", {"Show", "Hide", "TaskToReward"}},
        {"IntroUI", {"Show", "ShowFirstSession"}},
        {"Edit", {"Show", "Hide"}},
    };
    for (const auto& [panel, states] : panels) {
        int found = 0;
        for (const auto& [path, object] : objects) {
            const auto classOf = [](const Component* one) { return one->Class().shortName; };
            if (object->NameText() != panel && !std::ranges::count(object->Components(), panel, classOf)) continue;
            found++;
            const StateMachine* machine = object->Get<StateMachine>();
            const StateGraph* graph = machine ? machine->Graph() : nullptr;
            for (const std::string& state : states) {
                EXPECT_TRUE(graph && graph->Knows(state) && graph->layers[0].states.Has(state))
                    << path << ": " << object->Name() << " never comes to the state " << state;
            }
        }
        EXPECT_GT(found, 0) << panel;
    }
}

// Whoever adds a tool or a booster has to name it in all these places.
TEST_F(Assets, EveryToolAndBoosterIsKnownToEverybody) {
    using namespace Gemvale::Core::PowerUps;
    std::set<PowerupType> offered;
    for (const auto& [path, object] : objects) {
        if (const auto* displayer = object->Get<BoostersDisplayer>()) {
            EXPECT_EQ(object->ChildCount(), int(displayer->boosters.size())) << path << ": one slot for each";
            for (const auto& booster : displayer->boosters) offered.insert(booster.Readable()->type());
        }
    }
    const auto* set = Gemvale::Core::Data::PowerUpsSet::Instance();
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<PowerupType>>([&](const auto& member) {
        const PowerupType type = member.value;
        const AbstractPowerUp* powerUp = set->GetPrefabByPowerUpType(type);
        ASSERT_TRUE(powerUp && powerUp->type() == type) << member.name << " has no template at its place in the set";
        EXPECT_EQ(offered.contains(type), powerUp->subType == PowerupSubType::Booster)
            << member.name << ": boosters are chosen before a level, tools are not";
        const auto reward = Reward::GetPowerUpRewardName(type);
        ASSERT_TRUE(reward) << member.name;
        EXPECT_EQ(Reward::GetPowerupType(*reward), type) << member.name;
        EXPECT_TRUE((*RewardsConfig::Instance())[*reward]) << "no picture of the reward " << member.name;
        std::vector<const char*> texts{"PU_NAME_{0}", "PU_DESCRIPTION_{0}", "POWERUP_{0}_PURCHASE_TITLE",
                                       "POWERUP_{0}_UNLOCK_TITLE", "POWERUP_{0}_UNLOCK_MESSAGE"};
        texts.push_back(powerUp->subType == PowerupSubType::PowerUp ? "PU_HINT_{0}" : "BOOSTER_{0}_TUTORIAL");
        for (const char* text : texts) {
            const std::string key = ToUpper(Format(text, member.name));
            EXPECT_TRUE(LocalizationManager::Instance()->HasKey(key)) << key;
        }
    });
}

}  // namespace
