// The prompts of UIPatching and the handling of their answers.
#include "assets/startup/UIPatching.h"
#include "engine/device/Device.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Enum.h"

namespace qorv {

// The type and the retry stage are stored before anything else, because both answer handlers read
// them instead of getting parameters.
void UIPatching::OpenMessagePrompt(MessagePromptType a_promptType, Stage a_retryStage) {
  log::Final(SubSys.Status() + "OpenMessagePrompt - " + a_promptType + " RetryStage - " + a_retryStage);
  m_currentMessageType = a_promptType;
  m_retryStage = a_retryStage;
  // Must come before the automatic confirmation below, which removes this entry again. Added
  // afterwards, it would stay in the list with nobody left to answer.
  m_stallList.Add(Stall::UserInput);
  // With prompts switched off, every question counts as confirmed at once: no event is sent and
  // nothing is displayed.
  if (!m_useMessagePrompts) return OnMessagePromptConfirm();
  const PatchingStatus::PatchPromptArgs args{.m_promptType = Enum_Extension::GetDescription(a_promptType),
                                             .m_retryStage = Enum_Extension::GetDescription(a_retryStage)};
  // The arguments live on the stack, so their address is valid only until this method returns.
  PatchingStatus::SendPromptEvent(this, &args);
  DisplayMessagePrompt(a_promptType);
}

void UIPatching::OnMessagePromptConfirm() {
  m_stallList.Remove(Stall::UserInput);
  using enum MessagePromptType;
  switch (m_currentMessageType) {
    case GAME_UPDATE_REQUIRED:
      return AssetFactoryPatcher::QuitForUpdate();
    case NOT_ENOUGH_DISK_SPACE:
      return Device::Quit();
    case REACHABILITY_NO_CONNECTION:
    case REACHABILITY_LIMITED:
    case REACHABILITY_MOBILE_FULL:
      // Confirming does not move to another stage. The connection is checked again, and
      // OnReachabilityCheck either continues with m_retryStage or opens the next prompt.
      return CheckReachability(false);
    case RESTART_REQUIRED:
    case FAILED_TO_VERIFY:
    case CRC_MISMATCH:
    case TIMED_OUT:
    case WWW_ERROR:
    case DATA_ERROR:
    case FILE_NOT_FOUND:
      m_patchingError = false;
      OnPatchingRestart();
      // Assigned after OnPatchingRestart, so the stage stored with the prompt wins over whatever
      // that call does to m_nextStage.
      m_nextStage = m_retryStage;
      return;
    case NONE:
      return;
  }
}

void UIPatching::OnMessagePromptDeny() {
  m_stallList.Remove(Stall::UserInput);
  using enum MessagePromptType;
  switch (m_currentMessageType) {
    case GAME_UPDATE_REQUIRED:  // continue with the outdated client
    case NONE:
      return;
    case NOT_ENOUGH_DISK_SPACE:
      return Device::Quit();
    case REACHABILITY_MOBILE_FULL:
      // From now on AskAboutReachability accepts Mobile_Full without a question. Denying this
      // prompt therefore means to go on with mobile data, while confirming it checks the
      // connection again.
      m_mobileDownloadAllowed = true;
      [[fallthrough]];
    // Covers the other reachability prompts and the download errors. They go to the retry stage
    // without a new connection check and without OnPatchingRestart.
    default:
      m_nextStage = m_retryStage;
  }
}

// The first entry of the type wins if there are several. A type without an entry gets the default
// text, so the caller always receives a usable type.
UIPatching::MessagePromptData UIPatching::GetMessagePrompt(MessagePromptType a_promptType) const {
  for (const MessagePromptData& prompt : m_messagePrompts) {
    if (prompt.m_type == a_promptType) return prompt;
  }
  return {.m_type = a_promptType, .m_text = m_defaultMessagePrompt};
}

UIPatching::MessagePromptType UIPatching::GetMessageType(AssetDownloadResultCode a_errorCode) {
  using enum MessagePromptType;
  switch (a_errorCode) {
    case AssetDownloadResultCode::CrcMismatch:
      return CRC_MISMATCH;
    case AssetDownloadResultCode::TimedOut:
      return TIMED_OUT;
    case AssetDownloadResultCode::WWWError:
      return WWW_ERROR;
    case AssetDownloadResultCode::DataError:
      return DATA_ERROR;
    case AssetDownloadResultCode::FileNotFound:
      return FILE_NOT_FOUND;
    // A bundle that cannot be cached is treated like a full disk, and both answers to that prompt
    // quit the application.
    case AssetDownloadResultCode::UnableToCacheBundle:
    case AssetDownloadResultCode::NotEnoughDiskSpace:
      return NOT_ENOUGH_DISK_SPACE;
    default:
      return RESTART_REQUIRED;
  }
}

// --- Network connection ---

bool UIPatching::AskAboutReachability(Stage a_retryStage) {
  using enum MessagePromptType;
  MessagePromptType question = NONE;
  switch (Reachability::CurrentStatus()) {
    case ReachabilityStatus::No_Connection:
      question = REACHABILITY_NO_CONNECTION;
      break;
    case ReachabilityStatus::WiFi_Limited:
    case ReachabilityStatus::Mobile_Limited:
      question = REACHABILITY_LIMITED;
      break;
    case ReachabilityStatus::Mobile_Full:
      if (!m_mobileDownloadAllowed) question = REACHABILITY_MOBILE_FULL;
      break;
    case ReachabilityStatus::WiFi_Full:
      break;
  }
  if (question != NONE) OpenMessagePrompt(question, a_retryStage);
  // False means that a prompt was opened, even if it has already been confirmed automatically. The
  // caller must then leave the next stage to the answer.
  return question == NONE;
}

// Reachability::Check calls back in a later frame. This avoids a recursion if prompts are accepted automatically.
void UIPatching::CheckReachability(bool a_silent) {
  m_stallList.Add(Stall::ReachabilityCheck);
  Reachability::Check([self = Ref<UIPatching>(this), a_silent](ReachabilityStatus a_status) {
    if (self) a_silent ? self->OnReachabilityCheckSilent(a_status) : self->OnReachabilityCheck(a_status);
  });
}

void UIPatching::OnReachabilityCheckSilent(ReachabilityStatus /*a_status*/) {
  m_stallList.Remove(Stall::ReachabilityCheck);
}

void UIPatching::OnReachabilityCheck(ReachabilityStatus /*a_status*/) {
  m_stallList.Remove(Stall::ReachabilityCheck);
  // The status is read again by AskAboutReachability rather than taken from the parameter. If it
  // opens a prompt, m_retryStage is passed through unchanged, so repeated checks keep the original
  // target.
  if (AskAboutReachability(m_retryStage)) m_nextStage = m_retryStage;
}

// --- Other errors ---

bool UIPatching::CheckOnErrorState(Stage a_retryStage) {
  // Any other end state counts as no error here, and the caller may continue.
  if (m_patcher->EndState() != PatcherEndState::SuccessfulUpdatesButBundlesStillOutOfDate) return true;
  OpenMessagePrompt(GetMessageType(m_patcher->Bundles()->LastErrorCode()), a_retryStage);
  return false;
}

void UIPatching::OnCheckClientOutOfDateComplete(bool a_versionChecked, bool a_outOfDate) {
  // A version check that failed opens no prompt. Denying this one leaves m_nextStage as it is.
  if (a_versionChecked && a_outOfDate) OpenMessagePrompt(MessagePromptType::GAME_UPDATE_REQUIRED, m_nextStage);
}

void UIPatching::RetryLoginError() {
  m_stallList.Remove(Stall::LoggingIn);
  OpenMessagePrompt(MessagePromptType::FAILED_TO_VERIFY, Stage::Check_Login);
}

}  // namespace qorv
