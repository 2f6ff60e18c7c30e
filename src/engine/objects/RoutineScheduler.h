#pragma once

// Resumes routines whose waits are over. Only the engine's own files use it.
namespace Engine::RoutineScheduler {

void AfterUpdate();  // game time, frames and predicates; timers too
void AfterFixedStep();
void AtEndOfFrame();
void ResumeAfterSceneLoad();
void FreeEnded();
void Clear();

}  // namespace Engine::RoutineScheduler
