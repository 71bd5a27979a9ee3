#include "assets/PatchingStatus.h"

namespace qorv {

PatchingStatus::Handler PatchingStatus::PatchingComplete;
PatchingStatus::Handler PatchingStatus::PatchingError;
PatchingStatus::Handler PatchingStatus::PatchingFileProgress;
PatchingStatus::Handler PatchingStatus::PatchingProgress;
PatchingStatus::Handler PatchingStatus::PatchingStarted;
Event<Object*, const PatchingStatus::PatchPromptArgs&> PatchingStatus::PatchingPrompt;

const PatchingStatus::Handler* PatchingStatus::GetHandler(EventType a_event) {
  const Handler* handler = nullptr;
  switch (a_event) {
    case EventType::Complete:
      handler = &PatchingComplete;
      break;
    case EventType::Error:
      handler = &PatchingError;
      break;
    case EventType::FileProgress:
      handler = &PatchingFileProgress;
      break;
    case EventType::Progress:
      handler = &PatchingProgress;
      break;
    case EventType::Started:
      handler = &PatchingStarted;
      break;
  }
  return handler && handler->Has() ? handler : nullptr;
}

void PatchingStatus::SendEvent(Object* a_sender, const Handler* a_handler, const PatchEventArgs* a_args) {
  if (a_handler && a_args) a_handler->Raise(a_sender, *a_args);
}

void PatchingStatus::SendPromptEvent(Object* a_sender, const PatchPromptArgs* a_args) {
  if (a_args) PatchingPrompt.Raise(a_sender, *a_args);
}

}  // namespace qorv
