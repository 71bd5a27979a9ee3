// Fetches a batch of files, from the web or out of the program's package, and tells how it goes. One downloader serves
// one batch:
//
//   const auto downloader = New<AssetDownloader>(onStatus, -1.0f);
//   downloader->AddRequest(request);
//   co_await Through(downloader->BeginAsync());
//   if (downloader->ErrorCount() == 0) Use(request->Result());
//
// What fails is tried once and stops nothing else; each request holds its own result in the end.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "assets/PatchingStatus.h"
#include "assets/download/AssetDownloadRequest.h"
#include "engine/routines/Routine.h"

namespace qorv {

class AssetDownloadItem;

enum class DownloadEvent : int32_t { None, Started, Error, Progress, Exiting };
QORV_ENUM(DownloadEvent)

enum class AssetDownloaderState : int32_t { NotStarted, Started, Completed };
QORV_ENUM(AssetDownloaderState)

class AssetDownloader final : public Object {
 public:
  using StatusCallback = std::function<void(AssetDownloader& a_downloader, DownloadEvent a_downloadEvent)>;
  // Asked once for each request that has ended. May turn it into a failure by setting the flag.
  using RequestCallback = std::function<void(AssetDownloader& a_downloader, AssetDownloadRequest& a_request,
                                             bool& a_cancel, std::string& a_cancelReason)>;

  // A time above 0 means that nobody watches: the status callback hears of errors only.
  AssetDownloader(StatusCallback a_statusCallback, float a_timeOutInSeconds);
  ~AssetDownloader() override;

  // Whether the batch raises the events of PatchingStatus.
  bool WriteDownloadAnalytics = false;

  // Ignored once the batch has begun.
  void AddRequest(Ref<AssetDownloadRequest> a_request);
  Routine BeginAsync(RequestCallback a_requestCallback = nullptr);

  int32_t ErrorCount() const { return static_cast<int32_t>(m_errorItems.size()); }
  AssetDownloadResultCode GetError(int32_t a_index) const;
  std::string GetErrorMessage(int32_t a_index) const;
  // From 0 to 1; each request counts the same, whatever its size.
  float GetTotalDownloadProgress() const;
  std::string ToString() const override;

  bool RequiresProgressBar() const { return m_requiresProgressBar; }
  int32_t TotalItemsDownloaded() const { return m_totalItemsDownloaded; }
  int32_t TotalItemsToDownload() const { return m_totalItemsToDownload; }
  uint32_t TotalBytesDownloaded() const { return m_totalBytesDownloaded; }
  uint32_t TotalBytesToDownload() const { return m_totalBytesToDownload; }
  float TimeOutInSeconds() const { return m_timeOutInSeconds; }
  AssetDownloaderState DownloaderState() const { return m_state; }

  // For the items.
  void NotifyProgressUpdate();

 private:
  using Items = std::vector<Ref<AssetDownloadItem>>;
  // What the analytics hear of: web downloads only.
  struct Analytics {
    std::string sessionId;
    int64_t total = 0;
    int64_t progress = 0;
    float time = 0;
  };

  void Prepare();
  Routine RunParallel(RequestCallback a_requestCallback);
  Routine RunSequential(RequestCallback a_requestCallback);
  void FinishItem(const Ref<AssetDownloadItem>& a_item);
  void Complete();
  void NotifyStatusCallbackError();
  static bool IsDeviceIsLowMemory();
  void SendPatchingEvent(PatchingStatus::EventType a_event, bool a_okToWrite = true, const std::string& a_file = {},
                         const std::string& a_error = {});

  const StatusCallback m_statusCallback;
  const float m_timeOutInSeconds;
  std::vector<Ref<AssetDownloadRequest>> m_requests;
  Items m_downloadingItems;
  Items m_completeItems;
  Items m_errorItems;
  bool m_requiresProgressBar = false;
  bool m_statusCallbackEnabled = false;
  int32_t m_totalItemsDownloaded = 0;
  int32_t m_totalItemsToDownload = 0;
  uint32_t m_totalBytesDownloaded = 0;
  uint32_t m_totalBytesToDownload = 0;
  AssetDownloaderState m_state = AssetDownloaderState::NotStarted;
  Analytics m_analytics;
};

}  // namespace qorv
