// A request that AssetDownloader is processing. It is advanced once per frame.
#pragma once

#include <string>

#include "assets/download/AssetDownloader.h"

namespace qorv {

class AssetDownloadItem final : public Object {
 public:
  static constexpr float CACHE_TIMEOUT = 30;  // seconds
  static constexpr int32_t WWW_TIMEOUT = 30;
  static constexpr uint32_t DOWNLOAD_STALLED = 6000;   // minimum number of bytes per WWW_TIMEOUT
  static constexpr uint32_t WWW_PROGRESS_TIMEOUT = 5;  // minimum progress in percent per WWW_TIMEOUT

  AssetDownloadItem(AssetDownloader& a_downloader, Ref<AssetDownloadRequest> a_originalRequest,
                    AssetDownloader::RequestCallback a_requestCallback);

  void StartDownload() { m_enumerator = Stepper(Start()); }
  // Returns false when the request has its result.
  bool AdvanceDownload();

  const Ref<AssetDownloadRequest>& OriginalRequest() const { return m_request; }
  bool IsWebDownload() const { return m_isWebDownload; }  // state at the time of construction
  bool Error() const { return m_errorCode != AssetDownloadResultCode::None; }
  AssetDownloadResultCode ErrorCode() const { return m_errorCode; }
  const std::string& ErrorMessage() const { return m_errorMessage; }
  float DownloadProgress() const { return m_downloadProgress; }
  float ElapsedTime() const;

 private:
  Routine Start();
  Ref<QVWWW::Request> BeginTransfer(const std::string& a_url, const Ref<StallDetection>& a_stall, float& a_timeOut);
  std::string TransferUrl() const;
  bool SetErrorIfFailed(const QVWWW::Request& a_www, float a_timeOut);
  void ShowProgress(const QVWWW::Request& a_www);
  void CheckRequestCancel();
  void SetError(AssetDownloadResultCode a_errorCode, std::string a_errorMessage);
  void SetWWWError(QVWWW::Status a_status);

  AssetDownloader& m_downloader;
  const Ref<AssetDownloadRequest> m_request;
  const AssetDownloader::RequestCallback m_requestCallback;
  const double m_requestStartTime;
  const bool m_isWebDownload;
  float m_downloadProgress = 0;
  AssetDownloadResultCode m_errorCode = AssetDownloadResultCode::None;
  std::string m_errorMessage;
  Stepper m_enumerator;
};

}  // namespace qorv
