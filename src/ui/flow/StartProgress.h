// Part of QorvUICentralizer for the startup: updates the progress bar, and shows the town when everything is loaded.
// Access it with Screens::Startup().
#pragma once

#include <cstdint>
#include <map>

#include "foundation/events/Event.h"

namespace qorv {

class Component;
class LoadingProgressUI;
class PlayerData;
class Routine;
class RoutineHandle;
enum class UpdateStep : int32_t;

class StartProgress {
 public:
  explicit StartProgress(Component* a_flow) : m_flow(*a_flow) {}

  static constexpr int32_t c_expectedStages = 7;  // number of steps that fill the progress bar
  static Event<> OnStartupBegin;
  static Event<> OnStartupComplete;

  bool IsLoading() const { return !m_stageCompletion.empty(); }  // true during the startup
  static void OnStageStepComplete(UpdateStep a_updateStep, int32_t a_progress, int32_t a_steps);
  void InternalStageStepComplete(UpdateStep a_updateStep, int32_t a_progress, int32_t a_steps);
  void OnLoadingStatusUpdate();
  static void Clear(bool a_showTransition);  // ends the startup
  void HideTitleScreen();
  void Hide();
  // The routine ends when the loading screen is hidden. Usage: Done(start.HideLoadingScreenAfterTownLoads()).
  RoutineHandle HideLoadingScreenAfterTownLoads();
  // For routines that lead to another place behind a loading screen. If the player was reloaded since a_before was
  // PlayerData::Current(), or is about to be, he stays at home: hides the loading screen and returns true. The routine
  // must then end.
  static bool StayHomeIfReloaded(const Ref<PlayerData>& a_before);

 protected:
  void BeginStartup();

  Ref<LoadingProgressUI> m_loadingProgressUI;  // set by the .scene file

 private:
  void EndStartup();
  Routine HideLoadingScreenAfterTownLoadsCR();

  Component& m_flow;
  std::map<UpdateStep, float> m_stageCompletion;
  float m_percentComplete = 0;
};

}  // namespace qorv
