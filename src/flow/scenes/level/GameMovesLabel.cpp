#include "flow/scenes/level/GameMovesLabel.h"

#include "board/conditions/AbstractLoseCondition.h"
#include "board/conditions/TimeLoseCondition.h"
#include "board/level/Match3BoardGameLogic.h"
#include "core/UseFramework.h"
#include "engine/drawing/Particles.h"
#include "engine/objects/Scene.h"
#include "engine/system/Format.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Text.h"
#include "flow/uikit/texts/LocalizedText.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/state/LocalizationManager.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(GameMovesLabel)
REGISTER_CLASS(GameLevelLabel, .Requires<Engine::Text>())
REGISTER_ENUM(GameLevelLabel::TextFormat, .As("GameLevelLabel+TextFormat"))

void GameMovesLabel::OnCreate() {
    myText = Get<Engine::Text>();
    if (auto* particles = GetInChildren<Engine::Particles>(true)) addMovesParticles = particles->Host();
}

void GameMovesLabel::OnUpdate() {
    if (!Match3BoardGameLogic::IsInstanceValid()) return;
    if (auto* limit = Match3BoardGameLogic::Instance()->CurrentLoseCondition()) {
        myText->SetContent(std::to_string(limit->GetLoseCondLeft()));
        if (title) title->SetKey(Engine::As<TimeLoseCondition>(limit) ? "TIME" : "MOVES");
    }
}

void GameMovesLabel::AddMoves(int extraMoves, Engine::Action onDone) {
    Engine::SceneObject* text = myText->Host();
    const Engine::Sequence beats = Engine::StartSequence(this);
    for (int i = 1; i <= extraMoves; i++) {
        if (i == extraMoves) beats.Interval(addMovesLastMoveDelay);
        beats.Append(Engine::ScaleTo(text, 1 + float(i) * addMovesScaleFactor, addMovesScaleUpTime)
                         .SetEase(Engine::Ease::InOutCirc));
        beats.Append(Engine::ScaleTo(text, 1, addMovesScaleDownTime).SetEase(Engine::Ease::InOutCirc));
    }
    beats.SetDelay(addMovesInitialDelay);
    beats.OnPlay({this, [this] {
                      if (addMovesParticles) addMovesParticles->SetActive(true);
                  }});
    beats.OnComplete([this, self = Engine::Ref(this), onDone] {
        onDone();
        if (!self) return;
        MonoBehaviorExtensions::DoAfterSeconds(this, addMovesDisableParticlesDelay, [this] {
            if (addMovesParticles) addMovesParticles->SetActive(false);
        });
    });
}

void GameLevelLabel::OnCreate() {
    const int level = Savegame::Current().GetNextLevel();
    const auto* texts = LocalizationManager::Instance();
    std::string text;
    switch (textFormat) {
        case TextFormat::Short:
            text = Engine::Format(texts->GetText("GAME_LEVEL_IDX_SHORT"), level);
            break;
        case TextFormat::Long:
            text = Engine::Format(texts->GetText("GAME_LEVEL_IDX"), level);
            break;
        case TextFormat::OnlyLevelNumber:
            text = std::to_string(level);
            break;
    }
    Get<Engine::Text>()->SetContent(uppercase ? Engine::ToUpper(text) : text);
}
