#pragma once

#include "matching/AbstractController.h"

namespace Gemvale::Core::Controller {

// Finds targets for one open goal of the level.
class AbstractObjectiveDestroyerRule : public Engine::Component {
public:
    Engine::Ref<AbstractWinCondition> associatedWinCondition;
    Engine::Ref<Controller::ObjectiveDestroyerController> ObjectiveDestroyerController;

    void OnDestroy() override;

    virtual void Init(Controller::ObjectiveDestroyerController* controller);
    virtual void Clean() {}
    void SetWinCondition(AbstractWinCondition* condition);
    virtual bool IsRuleMet(const ElementList& elements) = 0;
    virtual bool IsRuleFinished();
    virtual Match3BoardElement* GetTargetBoardElement(const ElementList& elements) = 0;

private:
    BOOST_DESCRIBE_CLASS(AbstractObjectiveDestroyerRule, (Engine::Component), (), (), ())
};

// Tells effects that seek a goal, such as the butterfly, where to go.
class ObjectiveDestroyerController : public AbstractController {
public:
    Engine::Ref<ObjectiveDestroyerRuleSet> ruleSet;
    std::vector<Engine::Ref<AbstractObjectiveDestroyerRule>> rules;  // in the order in which they are asked

    void InitializeController() override;
    void Clean() override;

    virtual Match3BoardElement* GetTarget(Engine::Object* source);
    // Among tiles, and cells on which none stands.
    virtual Match3BoardElement* FindRuleAndExecute(const ElementList& destroyableElements);
    virtual bool IsValidTarget(Engine::Object* source, Match3BoardPiece* boardPiece);
    virtual void ConfigureDefaultRules();
    void AddRule(AbstractObjectiveDestroyerRule* rule);
    void RemoveRule(AbstractObjectiveDestroyerRule* rule);
    void AddCustomTilesObjectiveDestroyerRule(const std::vector<::BoardCoordRefPriority>& boardCoordsTiles);

protected:
    void HandleOnShowBoard(BoardData* board);
    void HandleOnChangeBoard(BoardData* previous, BoardData* current);
    void AddRuleFor(AbstractWinCondition* condition);
    void InitRules();
    void CleanRules();

private:
    BOOST_DESCRIBE_CLASS(ObjectiveDestroyerController, (AbstractController), (ruleSet), (), ())
};

}  // namespace Gemvale::Core::Controller
