// Events about the progress of content downloads. Raised by AssetDownloader and the start screen, and recorded by the
// analytics. Main thread only.
//
//   if (auto* handler = PatchingStatus::GetHandler(PatchingStatus::EventType::Started)) {
//     const PatchingStatus::PatchEventArgs args = ...;
//     PatchingStatus::SendEvent(this, handler, &args);
//   }
#pragma once

#include <cstdint>
#include <string>

#include "foundation/events/Event.h"

namespace qorv {

class PatchingStatus {
 public:
  enum class EventType : int32_t { Complete, Error, FileProgress, Progress, Started };

  struct PatchEventArgs {
    int64_t m_downloadKB = 0;
    int64_t m_totalDownloadSizeKB = 0;
    std::string m_errorCode;
    std::string m_patchingFile;
    uint32_t m_elapsedSeconds = 0;
    uint32_t m_fileProgressPercent = 0;
    uint32_t m_progressPercent = 0;
    std::string m_sessionID;
  };
  struct PatchPromptArgs {
    std::string m_promptType;
    std::string m_retryStage;  // the stage to which a retry returns
  };

  using Handler = Event<Object*, const PatchEventArgs&>;  // the first argument is the sender
  static Handler PatchingComplete;
  static Handler PatchingError;
  static Handler PatchingFileProgress;
  static Handler PatchingProgress;
  static Handler PatchingStarted;
  static Event<Object*, const PatchPromptArgs&> PatchingPrompt;

  // Returns null if the event has no listeners, so that callers need not create its arguments.
  static const Handler* GetHandler(EventType a_event);
  // Do nothing if an argument other than the sender is null.
  static void SendEvent(Object* a_sender, const Handler* a_handler, const PatchEventArgs* a_args);
  static void SendPromptEvent(Object* a_sender, const PatchPromptArgs* a_args);
};

}  // namespace qorv
