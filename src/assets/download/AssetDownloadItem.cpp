#include "assets/download/AssetDownloadItem.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include "engine/content/Bundle.h"
#include "engine/net/DownloadCache.h"
#include "engine/net/Url.h"
#include "foundation/files/Folders.h"
#include "foundation/text/Fill.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Value.h"

namespace qorv {

using Code = AssetDownloadResultCode;

AssetDownloadItem::AssetDownloadItem(AssetDownloader& a_downloader, Ref<AssetDownloadRequest> a_originalRequest,
                                     AssetDownloader::RequestCallback a_requestCallback)
    : m_downloader(a_downloader),
      m_request(std::move(a_originalRequest)),
      m_requestCallback(std::move(a_requestCallback)),
      m_requestStartTime(Clock::Real()),
      m_isWebDownload(m_request->IsWebDownload()) {}

float AssetDownloadItem::ElapsedTime() const {
  return static_cast<float>(Clock::Real() - m_requestStartTime);
}

bool AssetDownloadItem::AdvanceDownload() {
  const auto end = [this] {
    if (!m_request->IsDone()) SetError(Code::Unknown, "No status set. Coding should not allow this condition.");
  };
  try {
    if (m_enumerator.Step()) return true;
  } catch (...) {
    end();
    throw;
  }
  end();
  CheckRequestCancel();
  return false;
}

void AssetDownloadItem::CheckRequestCancel() {
  if (!m_requestCallback) return;
  bool cancel = false;
  std::string reason;
  m_requestCallback(m_downloader, *m_request, cancel, reason);
  if (cancel) SetError(Code::CancelRequest, std::move(reason));
}

// Does not replace an existing result of the request.
void AssetDownloadItem::SetError(Code a_errorCode, std::string a_errorMessage) {
  if (!m_request->IsDone()) m_request->SetResult({a_errorCode, a_errorMessage});
  m_errorCode = a_errorCode;
  m_errorMessage = std::move(a_errorMessage);
}

void AssetDownloadItem::SetWWWError(QVWWW::Status a_status) {
  const Code code = a_status == QVWWW::Status::CRCMismatch ? Code::CrcMismatch
                    : a_status == QVWWW::Status::NotFound  ? Code::FileNotFound
                                                           : Code::WWWError;
  SetError(code, Fill("WWW Error downloading asset {0}: {1} [{2}] from URL {3}", m_request->AssetName,
                      Value(a_status).ToText(), static_cast<int32_t>(a_status), m_request->AssetUrl));
}

// --- Transfer ---

// Returns the URL of a file in the data folder, or an empty text if the path leads out of that folder. The check is
// necessary because names of bundles come from downloaded files.
static std::string DataFileUrl(const std::string& a_folder, const std::string& a_name) {
  const std::filesystem::path path = (std::filesystem::path(a_folder) / a_name).lexically_normal();
  if (path.is_absolute() || path.empty() || *path.begin() == "..") return {};
  const std::string file = Folders::Data() + "/" + path.string();
  return file.find("://") == std::string::npos ? "file://" + file : file;
}

std::string AssetDownloadItem::TransferUrl() const {
  if (m_request->UseStreamingAssets) return DataFileUrl(m_request->AssetUrl, m_request->AssetName);
  const std::optional<Url> base = Url::Parse(m_request->AssetUrl);
  const std::optional<Url> url = base ? base->Resolve(m_request->AssetName) : std::nullopt;
  if (!url) throw std::invalid_argument("\"" + m_request->AssetUrl + "\" is not a valid download URL");
  return url->Text();
}

// Starts the transfer. a_timeOut is only used by SetErrorIfFailed to interpret errors: with stall detection, QVWWW
// ignores the timeout.
Ref<QVWWW::Request> AssetDownloadItem::BeginTransfer(const std::string& a_url, const Ref<StallDetection>& a_stall,
                                                     float& a_timeOut) {
  const float wanted = m_downloader.TimeOutInSeconds();
  const bool isFromCache = m_request->IsCacheEligible();
  a_timeOut = WWW_TIMEOUT;
  if (isFromCache ? !m_request->IsCached() : wanted > 0) a_timeOut = wanted;
  QVWWWOptions options;
  options.timeout = a_timeOut;
  options.stallDetection = a_stall;
  return isFromCache ? QVWWW::RequestContentsFromCache(a_url, m_request->AssetVersion, m_request->AssetCrc, options)
                     : QVWWW::RequestContents(a_url, std::nullopt, options);
}

void AssetDownloadItem::ShowProgress(const QVWWW::Request& a_www) {
  m_downloadProgress = std::clamp(a_www.progress(), 0.0f, 1.0f);
}

bool AssetDownloadItem::SetErrorIfFailed(const QVWWW::Request& a_www, float a_timeOut) {
  const std::string& name = m_request->AssetName;
  const QVWWW::Status status = a_www.Status();
  if (status == QVWWW::Status::Success) return false;
  if (a_timeOut > 0 && status == QVWWW::Status::TimedOut) {
    SetError(Code::LowPriorityTimeOut,
             Fill("Asset download for {0} exceeded requested time out of {1}", name, a_timeOut));
  } else if (status == QVWWW::Status::Stalled) {
    SetError(Code::TimedOut, Fill("Timed Out -Failed to download asset {0}", name));
  } else {
    SetWWWError(status);
  }
  return true;
}

static Routine WaitForCache(float a_seconds) {
  const double end = Clock::Real() + a_seconds;
  while (!DownloadCache::Ready() && Clock::Real() < end) co_await NextFrame();
}

Routine AssetDownloadItem::Start() {
  constexpr double c_patience = 7, c_betweenLooks = 0.1;  // seconds to wait for the cache, and between two checks
  for (bool isFirst = true;; isFirst = false) {
    m_downloadProgress = 0;
    m_downloader.NotifyProgressUpdate();
    const std::string url = TransferUrl();
    if (url.empty()) {
      SetWWWError(QVWWW::Status::NotFound);
      co_return;
    }
    const Ref<StallDetection> stall = New<StallDetection>();
    stall->MinimumByteRate = {DOWNLOAD_STALLED, WWW_TIMEOUT};
    stall->MinimumProgressRate = {WWW_PROGRESS_TIMEOUT, WWW_TIMEOUT};

    if (m_request->IsCacheEligible()) co_await Through(WaitForCache(CACHE_TIMEOUT));
    float timeOut = 0;
    const Ref<QVWWW::Request> www = BeginTransfer(url, stall, timeOut);
    int32_t shownPercent = 0;
    do {
      ShowProgress(*www);
      const auto percent = static_cast<int32_t>(m_downloadProgress * 100 + 0.5f);
      if (std::exchange(shownPercent, percent) != percent) m_downloader.NotifyProgressUpdate();
      co_await NextFrame();
    } while (!www->isDone());
    if (SetErrorIfFailed(*www, timeOut)) co_return;

    if (m_request->IsCacheEligible()) {
      co_await Through(WaitForCache(CACHE_TIMEOUT));
      double looked = Clock::Real();
      const double end = looked + c_patience;
      while (isFirst && !m_request->IsCached() && Clock::Real() < end) {
        while (Clock::Real() - looked < c_betweenLooks) co_await NextFrame();
        looked = Clock::Real();
      }
      if (!m_request->IsCached()) {
        if (isFirst) {
          if (const Ref<Bundle> bundle = www->assetBundle()) bundle->Unload(Bundle::Taken::Destroy);
          continue;
        }
        SetError(
            Code::UnableToCacheBundle,
            Fill(stall->DownloadSize != 0 ? "Unable to store asset {0}, is there enough storage space available?"
                                          : "Asset {0} is 0 bytes. Something is seriously wrong with the deployment.",
                 m_request->AssetName));
        co_return;
      }
    }
    ShowProgress(*www);
    m_downloader.NotifyProgressUpdate();
    m_request->SetResult({m_request->AssetType, *www});
    co_return;
  }
}

}  // namespace qorv
