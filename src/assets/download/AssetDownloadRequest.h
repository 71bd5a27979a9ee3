// A file to download with AssetDownloader, and later its result:
//
//   const auto request = AssetDownloadRequest::FromUrl(AssetType::AssetBundle, url, "Lang.ab", version, size, crc,
//                                                      entry);
//   ...
//   if (Ref<Bundle> bundle = request->ResultAs<Bundle>()) Use(*bundle);
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "net/QVWWW.h"

namespace qorv {

class Url;

enum class AssetType : int32_t { AssetBundle, AudioClip, Text, Texture };
QORV_ENUM(AssetType)

enum class AssetDownloadResultCode : int32_t {
  None,
  Unknown,
  CancelRequest,
  NullEngineObject,
  CrcMismatch,
  TimedOut,
  LowPriorityTimeOut,
  WWWError,
  DataError,
  FileNotFound,
  UnableToCacheBundle,
  NotEnoughDiskSpace,
};
QORV_ENUM(AssetDownloadResultCode)

struct AssetDownloadResult {
  AssetDownloadResult(AssetDownloadResultCode a_errorCode, std::string a_errorMessage);
  // Creates an object of the given type from the response. If that fails, the result is an error.
  AssetDownloadResult(AssetType a_assetType, const QVWWW::Request& a_www);

  bool Error() const { return !ErrorMessage.empty(); }

  AssetDownloadResultCode ErrorCode = AssetDownloadResultCode::None;
  std::string ErrorMessage;
  Ref<qorv::Object> Object;  // a Bundle, SoundClip, TextResource or Texture
};

class AssetDownloadRequest final : public Object {
 public:
  static constexpr uint32_t MINIMAL_SIZE = 15000;  // assumed number of bytes if the size is unknown

  AssetDownloadRequest(qorv::AssetType a_assetType, bool a_useStreamingAssets, bool a_useCaching,
                       std::string a_assetUrl, std::string a_assetName, int32_t a_assetVersion, uint32_t a_assetSize,
                       uint32_t a_assetCrc, Ref<Object> a_userData);

  // For a file that was shipped with the program. a_assetPath is a folder below the data folder, or empty.
  static Ref<AssetDownloadRequest> FromPlayer(qorv::AssetType a_assetType, std::string a_assetName,
                                              uint32_t a_assetSize = 0, Ref<Object> a_userData = nullptr);
  static Ref<AssetDownloadRequest> FromPlayer(qorv::AssetType a_assetType, std::string a_assetPath,
                                              std::string a_assetName, uint32_t a_assetSize, Ref<Object> a_userData);
  // For a file on a server. It is cached by name and version, unless the version is 0. a_assetName replaces everything
  // after the last "/" of a_assetUrl.
  static Ref<AssetDownloadRequest> FromUrl(qorv::AssetType a_assetType, std::string a_assetUrl, std::string a_assetName,
                                           int32_t a_assetVersion, uint32_t a_assetSize, uint32_t a_assetCrc,
                                           Ref<Object> a_userData = nullptr);
  static Ref<AssetDownloadRequest> FromUrl(qorv::AssetType a_assetType, const Url& a_uri, int32_t a_assetVersion,
                                           uint32_t a_assetSize, uint32_t a_assetCrc, Ref<Object> a_userData = nullptr);
  static Ref<AssetDownloadRequest> FromUrlNoCaching(qorv::AssetType a_assetType, std::string a_assetUrl,
                                                    std::string a_assetName, int32_t a_assetVersion,
                                                    uint32_t a_assetSize, Ref<Object> a_userData = nullptr);
  static Ref<AssetDownloadRequest> FromUrlNoCaching(qorv::AssetType a_assetType, const Url& a_uri,
                                                    int32_t a_assetVersion, uint32_t a_assetSize,
                                                    Ref<Object> a_userData = nullptr);

  const qorv::AssetType AssetType;
  const bool UseStreamingAssets;  // the file was shipped with the program
  const bool UseCaching;
  const std::string AssetUrl;
  const std::string AssetName;
  const int32_t AssetVersion;  // 0: none
  const uint32_t AssetSize;    // in bytes; 0: unknown
  const uint32_t AssetCrc;     // 0: not checked
  const Ref<Object> UserData;

  uint32_t AssetSizeForProgressCalculation() const { return m_sizeForProgress; }
  bool IsCacheEligible() const { return UseCaching && AssetVersion != 0; }
  bool IsCached() const;
  bool IsWebDownload() const;
  // Returns true if a progress bar is needed. A file that is cached already then counts as MINIMAL_SIZE bytes in the
  // totals of AssetDownloader.
  bool SetProgressBarRequirement();

  bool IsDone() const { return m_result.has_value(); }
  const std::optional<AssetDownloadResult>& Result() const { return m_result; }
  bool HasResultObject() const { return m_result && m_result->Object; }
  template <class T>
  Ref<T> ResultAs() const {
    return m_result ? As<T>(m_result->Object) : nullptr;
  }
  // Can be called only once. Throws at the second call.
  void SetResult(AssetDownloadResult a_result);

 private:
  uint32_t m_sizeForProgress;
  std::optional<AssetDownloadResult> m_result;
};

}  // namespace qorv
