// The front end of the analytics: whoever has something to tell names the event and its values, in the order of its
// format (EventFormats). The game's own events have a function each in QorvAnalytics.
//
//   Analytics::Instance()->LogEvent("SAFEOPEN", {templateID, 0, seconds});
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

  // What does not fit its format is dropped. Events wait until Init.
  void LogEvent(const std::string& a_type, const std::vector<Value>& a_params = {});
  // Begins to send for the account that is signed in.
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
