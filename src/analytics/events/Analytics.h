// Logs analytics events. The values must be in the order of the event's format (EventFormats). QorvAnalytics has a
// function for each event of the game.
//
//   Analytics::Get().LogEvent("SAFEOPEN", {templateID, 0, seconds});
#pragma once

#include <string>
#include <vector>

#include "analytics/events/EventFormats.h"
#include "assets/PatchingStatus.h"
#include "platform/instances/Singleton.h"

namespace qorv {

namespace Platform {
class Queue;
}

class Analytics final : public Singleton<Analytics> {
  QORV_TYPE(Analytics, Singleton<Analytics>)
 public:
  Analytics();
  ~Analytics() override;
  void OnCreateInstance() override;

  // Drops events that do not match their format, and all events after the player has withdrawn the consent. Events are
  // queued until Init is called.
  void LogEvent(const std::string& a_type, const std::vector<Value>& a_params = {});
  // Starts sending events for the account that is logged in.
  void Init();
  void Shutdown();

 private:
  using Patching = PatchingStatus::PatchEventArgs;
  void LogLaunch();
  void OnPatchingComplete(Object* a_sender, const Patching& a_args);
  void OnPatchingError(Object* a_sender, const Patching& a_args);
  void OnPatchingProgress(Object* a_sender, const Patching& a_args);
  void OnPatchingStarted(Object* a_sender, const Patching& a_args);
  void OnPatchingPrompt(Object* a_sender, const PatchingStatus::PatchPromptArgs& a_args);

  EventFormats m_formats;
  Ref<Platform::Queue> m_queue;
  bool m_launchLogged = false;
};

}  // namespace qorv
