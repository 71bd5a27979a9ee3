// Downloads a list of files, or loads them from the program's package, and reports the progress. An instance can be
// used only once:
//
//   const auto downloader = New<AssetDownloader>(onStatus, -1.0f);
//   downloader->AddRequest(request);
//   co_await Through(downloader->BeginAsync());
//   if (downloader->ErrorCount() == 0) Use(request->Result());
//
// Failed requests are not repeated and do not stop the others. Each request contains its own result.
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
  // Called once for each finished request. Can turn it into a failure by setting a_cancel.
  using RequestCallback = std::function<void(AssetDownloader& a_downloader, AssetDownloadRequest& a_request,
                                             bool& a_cancel, std::string& a_cancelReason)>;

  // A timeout above 0 is for downloads without a progress bar: a_statusCallback is called only for errors.
  AssetDownloader(StatusCallback a_statusCallback, float a_timeOutInSeconds);
  ~AssetDownloader() override;

  // If set, the download raises the events of PatchingStatus.
  bool WriteDownloadAnalytics = false;

  // Does nothing after the download has started.
  void AddRequest(Ref<AssetDownloadRequest> a_request);
  Routine BeginAsync(RequestCallback a_requestCallback = nullptr);

  int32_t ErrorCount() const { return static_cast<int32_t>(m_errorItems.size()); }
  AssetDownloadResultCode GetError(int32_t a_index) const;
  std::string GetErrorMessage(int32_t a_index) const;
  // From 0 to 1. Each request has the same share, regardless of its size.
  float GetTotalDownloadProgress() const;
  std::string ToString() const override;

  bool RequiresProgressBar() const { return m_requiresProgressBar; }
  int32_t TotalItemsDownloaded() const { return m_totalItemsDownloaded; }
  int32_t TotalItemsToDownload() const { return m_totalItemsToDownload; }
  uint32_t TotalBytesDownloaded() const { return m_totalBytesDownloaded; }
  uint32_t TotalBytesToDownload() const { return m_totalBytesToDownload; }
  float TimeOutInSeconds() const { return m_timeOutInSeconds; }
  AssetDownloaderState DownloaderState() const { return m_state; }

  // Calls the status callback with DownloadEvent::Progress, if the download has a progress bar.
  void NotifyProgressUpdate();

 private:
  using Items = std::vector<Ref<AssetDownloadItem>>;
  // The values for PatchingStatus. The fields total and progress include only files from servers.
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
