#include "assets/download/AssetDownloader.h"

#include <cmath>

#include "assets/download/AssetDownloadItem.h"
#include "engine/device/Device.h"
#include "foundation/files/Cipher.h"
#include "foundation/logging/Guarded.h"
#include "foundation/text/Fill.h"
#include "foundation/types/Describe.h"
#include "net/ClientConfig.h"

namespace qorv {

QORV_DESCRIBE_ENUM(DownloadEvent) {
  QORV_MEMBERS(DownloadEvent, None, Started, Error, Progress, Exiting);
}
QORV_DESCRIBE_ENUM(AssetDownloaderState) {
  QORV_MEMBERS(AssetDownloaderState, NotStarted, Started, Completed);
}

AssetDownloader::AssetDownloader(StatusCallback a_statusCallback, float a_timeOutInSeconds)
    : m_statusCallback(std::move(a_statusCallback)), m_timeOutInSeconds(a_timeOutInSeconds) {}
AssetDownloader::~AssetDownloader() = default;

void AssetDownloader::AddRequest(Ref<AssetDownloadRequest> a_request) {
  if (a_request && m_state == AssetDownloaderState::NotStarted) m_requests.push_back(std::move(a_request));
}

// --- The run ---

Routine AssetDownloader::BeginAsync(RequestCallback a_requestCallback) {
  // Also completes the download after an exception, or if the routine is stopped.
  struct End {
    ~End() {
      Guarded(downloader.Get(), "ending a download", [this] { downloader->Complete(); });
    }
    const Ref<AssetDownloader> downloader;
  } end{this};

  Prepare();
  if (m_requests.empty()) co_return;
  SendPatchingEvent(PatchingStatus::EventType::Started);
  NotifyProgressUpdate();
  if (ClientConfig::Get().Get<bool>("SequentialDownloads") || IsDeviceIsLowMemory()) {
    co_await Through(RunSequential(std::move(a_requestCallback)));
  } else {
    co_await Through(RunParallel(std::move(a_requestCallback)));
  }
  NotifyProgressUpdate();
}

void AssetDownloader::Prepare() {
  m_state = AssetDownloaderState::Started;
  m_analytics = {.sessionId = Cipher::NewGuid()};
  m_totalItemsToDownload = static_cast<int32_t>(m_requests.size());
  for (const Ref<AssetDownloadRequest>& request : m_requests) {
    if (m_timeOutInSeconds <= 0 && request->SetProgressBarRequirement()) m_requiresProgressBar = true;
    if (request->IsWebDownload()) m_analytics.total += request->AssetSizeForProgressCalculation();
    m_totalBytesToDownload += request->AssetSizeForProgressCalculation();
  }
  m_statusCallbackEnabled = m_requiresProgressBar && m_statusCallback;
  if (m_statusCallbackEnabled) m_statusCallback(*this, DownloadEvent::Started);
}

// Iterates backwards, since finished items are removed.
Routine AssetDownloader::RunParallel(RequestCallback a_requestCallback) {
  for (const Ref<AssetDownloadRequest>& request : m_requests) {
    m_downloadingItems.push_back(New<AssetDownloadItem>(*this, request, a_requestCallback));
    m_downloadingItems.back()->StartDownload();
  }
  while (true) {
    for (size_t i = m_downloadingItems.size(); i-- > 0;) {
      const Ref<AssetDownloadItem> item = m_downloadingItems[i];
      if (item->AdvanceDownload()) continue;
      m_analytics.time = item->ElapsedTime();
      FinishItem(item);
      m_downloadingItems.erase(m_downloadingItems.begin() + static_cast<ptrdiff_t>(i));
    }
    if (m_downloadingItems.empty()) break;
    co_await NextFrame();
  }
  if (ErrorCount() != 0) NotifyStatusCallbackError();
}

Routine AssetDownloader::RunSequential(RequestCallback a_requestCallback) {
  for (const Ref<AssetDownloadRequest>& request : m_requests) {
    const Ref<AssetDownloadItem> item = New<AssetDownloadItem>(*this, request, a_requestCallback);
    m_downloadingItems.push_back(item);
    item->StartDownload();
    while (item->AdvanceDownload()) co_await NextFrame();
    m_analytics.time += item->ElapsedTime();
    FinishItem(item);
    m_downloadingItems.clear();
    if (ErrorCount() != 0) NotifyStatusCallbackError();
  }
}

void AssetDownloader::FinishItem(const Ref<AssetDownloadItem>& a_item) {
  const AssetDownloadRequest& request = *a_item->OriginalRequest();
  if (a_item->IsWebDownload()) m_analytics.progress += request.AssetSize;
  if (!a_item->Error()) {
    m_totalBytesDownloaded += request.AssetSizeForProgressCalculation();
    ++m_totalItemsDownloaded;
  }
  SendPatchingEvent(a_item->Error() ? PatchingStatus::EventType::Error : PatchingStatus::EventType::Progress,
                    a_item->IsWebDownload(), request.AssetName, Value(a_item->ErrorCode()).ToText());
  (a_item->Error() ? m_errorItems : m_completeItems).push_back(a_item);
}

void AssetDownloader::Complete() {
  m_state = AssetDownloaderState::Completed;
  if (m_statusCallbackEnabled) m_statusCallback(*this, DownloadEvent::Exiting);
  SendPatchingEvent(PatchingStatus::EventType::Complete);
}

bool AssetDownloader::IsDeviceIsLowMemory() {
  constexpr int32_t c_enough = 768;  // megabytes
  return Device::Facts().memoryMegabytes < c_enough;
}

// --- Notifications and state ---

void AssetDownloader::NotifyProgressUpdate() {
  if (m_statusCallbackEnabled) m_statusCallback(*this, DownloadEvent::Progress);
}
void AssetDownloader::NotifyStatusCallbackError() {
  if (m_statusCallback) m_statusCallback(*this, DownloadEvent::Error);
}

void AssetDownloader::SendPatchingEvent(PatchingStatus::EventType a_event, bool a_okToWrite, const std::string& a_file,
                                        const std::string& a_error) {
  if (m_analytics.total <= 0 || !a_okToWrite || !WriteDownloadAnalytics) return;
  const PatchingStatus::Handler* handler = PatchingStatus::GetHandler(a_event);
  if (!handler) return;
  const auto progress = static_cast<float>(m_analytics.progress);
  const auto total = static_cast<float>(m_analytics.total);
  PatchingStatus::PatchEventArgs args;
  args.m_downloadKB = static_cast<int64_t>(std::ceil(progress * (1.0f / 1024)));
  args.m_totalDownloadSizeKB = static_cast<int64_t>(std::ceil(total * (1.0f / 1024)));
  args.m_errorCode = a_error;
  args.m_patchingFile = a_file;
  args.m_elapsedSeconds = static_cast<uint32_t>(m_analytics.time + 0.5f);
  args.m_progressPercent = static_cast<uint32_t>(progress / total * 100 + 0.5f);
  args.m_sessionID = m_analytics.sessionId;
  PatchingStatus::SendEvent(this, handler, &args);
}

AssetDownloadResultCode AssetDownloader::GetError(int32_t a_index) const {
  const bool isThere = a_index >= 0 && a_index < ErrorCount();
  return isThere ? m_errorItems[static_cast<size_t>(a_index)]->ErrorCode() : AssetDownloadResultCode::None;
}
std::string AssetDownloader::GetErrorMessage(int32_t a_index) const {
  const bool isThere = a_index >= 0 && a_index < ErrorCount();
  return isThere ? m_errorItems[static_cast<size_t>(a_index)]->ErrorMessage() : "";
}

float AssetDownloader::GetTotalDownloadProgress() const {
  if (m_requests.empty()) return 1;
  float sum = 0;
  for (const Items* items : {&m_completeItems, &m_downloadingItems}) {
    for (const Ref<AssetDownloadItem>& item : *items) sum += item->DownloadProgress();
  }
  return sum / static_cast<float>(m_requests.size());
}

std::string AssetDownloader::ToString() const {
  std::string text = m_state == AssetDownloaderState::Completed
                         ? Fill("NotActive, ItemsInError = {0}", ErrorCount())
                         : Fill("Active, Progress-{0:#0.00%}", GetTotalDownloadProgress());
  for (const Ref<AssetDownloadItem>& item : m_errorItems) {
    text += Fill("\n AssetName: {0}, ErrorCode: {1}, ErrorMessage: {2}", item->OriginalRequest()->AssetName,
                 Value(item->ErrorCode()).ToText(), item->ErrorMessage());
  }
  for (const Ref<AssetDownloadItem>& item : m_completeItems) {
    text += Fill("\n AssetName: {0}, Completed", item->OriginalRequest()->AssetName);
  }
  for (const Ref<AssetDownloadItem>& item : m_downloadingItems) {
    text += Fill("\n AssetName: {0}, DownloadProgress: {1:#0.00%}", item->OriginalRequest()->AssetName,
                 item->DownloadProgress());
  }
  return text;
}

}  // namespace qorv
