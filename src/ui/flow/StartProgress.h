// The start of the game: the bar that its stages fill, and the moment in which the town is shown. Screens::Startup()
// finds it.
#pragma once

#include <cstdint>
#include <map>

#include "foundation/events/Event.h"

namespace qorv {

class Component;
class LoadingProgressUI;
class Routine;
class RoutineHandle;
enum class UpdateStep : int32_t;

class StartProgress {
 public:
  explicit StartProgress(Component* a_flow) : m_flow(*a_flow) {}

  static constexpr int32_t c_expectedStages = 7;  // steps that fill the bar
  static Event<> OnStartupBegin;
  static Event<> OnStartupComplete;

  bool IsLoading() const { return !m_stageCompletion.empty(); }  // the game is still starting
  static void OnStageStepComplete(UpdateStep a_updateStep, int32_t a_progress, int32_t a_steps);
  void InternalStageStepComplete(UpdateStep a_updateStep, int32_t a_progress, int32_t a_steps);
  void OnLoadingStatusUpdate();
  static void Clear(bool a_showTransition);  // the start is over
  void HideTitleScreen();
  void Hide();
  // Ends when the loading screen is gone: Done(start.HideLoadingScreenAfterTownLoads()).
  RoutineHandle HideLoadingScreenAfterTownLoads();

 protected:
  void BeginStartup();

  Ref<LoadingProgressUI> m_loadingProgressUI;  // set in the content

 private:
  void EndStartup();
  Routine HideLoadingScreenAfterTownLoadsCR();

  Component& m_flow;
  std::map<UpdateStep, float> m_stageCompletion;
  float m_percentComplete = 0;
};

}  // namespace qorv
