#include "assets/download/AssetDownloadRequest.h"

#include <stdexcept>

#include "engine/content/Asset.h"
#include "engine/content/Bundle.h"
#include "engine/net/DownloadCache.h"
#include "engine/net/Url.h"
#include "engine/sound/SoundClip.h"
#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(AssetType) {
  QORV_MEMBERS(AssetType, AssetBundle, AudioClip, Text, Texture);
}
QORV_DESCRIBE_ENUM(AssetDownloadResultCode) {
  QORV_MEMBERS(AssetDownloadResultCode, None, Unknown, CancelRequest, NullEngineObject, CrcMismatch, TimedOut,
               LowPriorityTimeOut, WWWError, DataError, FileNotFound, UnableToCacheBundle, NotEnoughDiskSpace);
}

AssetDownloadResult::AssetDownloadResult(AssetDownloadResultCode a_errorCode, std::string a_errorMessage)
    : ErrorCode(a_errorCode), ErrorMessage(std::move(a_errorMessage)) {}

static Ref<Object> ExtractAsset(AssetType a_assetType, const QVWWW::Request& a_www) {
  switch (a_assetType) {
    case AssetType::AssetBundle:
      return a_www.assetBundle();
    case AssetType::AudioClip:
      return a_www.audioClip();
    case AssetType::Text:
      return New<TextResource>(a_www.text());
    case AssetType::Texture:
      return a_www.texture();
  }
  throw std::invalid_argument(std::to_string(static_cast<int32_t>(a_assetType)) + " not supported.");
}

AssetDownloadResult::AssetDownloadResult(AssetType a_assetType, const QVWWW::Request& a_www)
    : Object(ExtractAsset(a_assetType, a_www)) {
  if (Object) return;
  ErrorCode = AssetDownloadResultCode::NullEngineObject;
  ErrorMessage = "The engine returned a null object for asset type " + Value(a_assetType).ToText();
}

AssetDownloadRequest::AssetDownloadRequest(qorv::AssetType a_assetType, bool a_useStreamingAssets, bool a_useCaching,
                                           std::string a_assetUrl, std::string a_assetName, int32_t a_assetVersion,
                                           uint32_t a_assetSize, uint32_t a_assetCrc, Ref<Object> a_userData)
    : AssetType(a_assetType),
      UseStreamingAssets(a_useStreamingAssets),
      UseCaching(a_useCaching),
      AssetUrl(std::move(a_assetUrl)),
      AssetName(std::move(a_assetName)),
      AssetVersion(a_assetVersion),
      AssetSize(a_assetSize),
      AssetCrc(a_assetCrc),
      UserData(std::move(a_userData)),
      m_sizeForProgress(a_assetSize == 0 ? MINIMAL_SIZE : a_assetSize) {}

Ref<AssetDownloadRequest> AssetDownloadRequest::FromPlayer(qorv::AssetType a_assetType, std::string a_assetName,
                                                           uint32_t a_assetSize, Ref<Object> a_userData) {
  return FromPlayer(a_assetType, "", std::move(a_assetName), a_assetSize, std::move(a_userData));
}
Ref<AssetDownloadRequest> AssetDownloadRequest::FromPlayer(qorv::AssetType a_assetType, std::string a_assetPath,
                                                           std::string a_assetName, uint32_t a_assetSize,
                                                           Ref<Object> a_userData) {
  return New<AssetDownloadRequest>(a_assetType, true, false, std::move(a_assetPath), std::move(a_assetName), 0,
                                   a_assetSize, 0U, std::move(a_userData));
}
Ref<AssetDownloadRequest> AssetDownloadRequest::FromUrl(qorv::AssetType a_assetType, std::string a_assetUrl,
                                                        std::string a_assetName, int32_t a_assetVersion,
                                                        uint32_t a_assetSize, uint32_t a_assetCrc,
                                                        Ref<Object> a_userData) {
  return New<AssetDownloadRequest>(a_assetType, false, true, std::move(a_assetUrl), std::move(a_assetName),
                                   a_assetVersion, a_assetSize, a_assetCrc, std::move(a_userData));
}
Ref<AssetDownloadRequest> AssetDownloadRequest::FromUrl(qorv::AssetType a_assetType, const Url& a_uri,
                                                        int32_t a_assetVersion, uint32_t a_assetSize,
                                                        uint32_t a_assetCrc, Ref<Object> a_userData) {
  return FromUrl(a_assetType, a_uri.WithoutQuery(), a_uri.FileName(), a_assetVersion, a_assetSize, a_assetCrc,
                 std::move(a_userData));
}
Ref<AssetDownloadRequest> AssetDownloadRequest::FromUrlNoCaching(qorv::AssetType a_assetType, std::string a_assetUrl,
                                                                 std::string a_assetName, int32_t a_assetVersion,
                                                                 uint32_t a_assetSize, Ref<Object> a_userData) {
  return New<AssetDownloadRequest>(a_assetType, false, false, std::move(a_assetUrl), std::move(a_assetName),
                                   a_assetVersion, a_assetSize, 0U, std::move(a_userData));
}
Ref<AssetDownloadRequest> AssetDownloadRequest::FromUrlNoCaching(qorv::AssetType a_assetType, const Url& a_uri,
                                                                 int32_t a_assetVersion, uint32_t a_assetSize,
                                                                 Ref<Object> a_userData) {
  return FromUrlNoCaching(a_assetType, a_uri.WithoutQuery(), a_uri.FileName(), a_assetVersion, a_assetSize,
                          std::move(a_userData));
}

bool AssetDownloadRequest::IsCached() const {
  return DownloadCache::Contains(AssetName, AssetVersion);
}

bool AssetDownloadRequest::IsWebDownload() const {
  return !UseStreamingAssets && !(IsCacheEligible() && IsCached());
}

bool AssetDownloadRequest::SetProgressBarRequirement() {
  const bool isRequired = IsWebDownload();
  if (!isRequired && !UseStreamingAssets) m_sizeForProgress = MINIMAL_SIZE;
  return isRequired;
}

void AssetDownloadRequest::SetResult(AssetDownloadResult a_result) {
  if (IsDone()) throw std::logic_error("Request result already set.");
  m_result = std::move(a_result);
}

}  // namespace qorv
