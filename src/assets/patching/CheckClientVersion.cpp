// The part of AssetFactoryPatcher that checks whether this version of the client is still supported. The server
// provides a text with one line per supported version and the content release for it, such as "1.8a r12".
#include "assets/patching/AssetFactoryPatcher.h"
#include "engine/content/Asset.h"
#include "engine/device/Device.h"
#include "engine/net/Url.h"
#include "foundation/logging/Log.h"
#include "foundation/text/String_Extension.h"
#include "foundation/time/Clock.h"
#include "net/ClientConfig.h"
#include "platform/device/NativeStore.h"
#include "platform/ports/SettingsPort.h"

namespace qorv {
namespace {

// The last result, which is reused for a while.
double s_useCachedClientVersionUntil = 0;  // as Clock::Real
bool s_clientVersionOutOfDate = false;

struct VersionList {
  bool hasVersions = false;
  bool hasThisClient = false;
};

// Parses the list. If it contains this version, sets its release with AssetFactory::SetWebVersion.
VersionList ReadVersions(std::string_view a_text, const ClientVersion& a_local) {
  VersionList list;
  // Sign-in pages of networks and error pages of servers are not lists. Versions begin with a digit.
  const size_t start = a_text.find_first_not_of(" \r\n\x1a");
  if (start == std::string_view::npos || a_text[start] < '0' || a_text[start] > '9') return list;
  for (const std::string_view line : String_Extension::Split(a_text, {"\n", "\r", "\x1a"}, SplitOptions::DropEmpty)) {
    const ClientVersion version = ClientVersion::FromText(line);
    if (version.IsVersionEmpty()) continue;
    list.hasVersions = true;
    if (version.Version() != a_local.Version()) continue;
    AssetFactory::SetWebVersion(version);
    list.hasThisClient = true;
    break;
  }
  return list;
}

}  // namespace

Routine AssetFactoryPatcher::CheckClientVersion(bool a_forceClientUpdate, VersionCheckCompleteDelegate a_delegate) {
  if (!a_delegate) a_delegate = [](bool, bool) {};
  if (Clock::Real() < s_useCachedClientVersionUntil) {
    a_delegate(true, s_clientVersionOutOfDate);
    co_return;
  }
  const ClientVersion config = ClientVersion::ConfigVersion();
  const ClientVersion local = config.LocalVersion();
  log::Final(SubSys.Status() + "Config version is " + config);
  log::Final(SubSys.Status() + "Local version is " + local);
  const std::optional<Url> address = Url::Parse(ClientConfig::Get().Get(CLIENT_VERSION_URL_KEY));
  if (!address) {
    a_delegate(false, false);
    co_return;
  }

  const auto request = AssetDownloadRequest::FromUrlNoCaching(AssetType::Text, *address, 0, 0);
  const auto downloader = New<AssetDownloader>(nullptr, LOW_PRIORITY_TIMEOUT_LIMIT);
  downloader->AddRequest(request);
  co_await Through(downloader->BeginAsync());

  VersionList list;
  bool isOutOfDate = false;
  if (const auto text = request->ResultAs<TextResource>(); text && downloader->ErrorCount() == 0) {
    list = ReadVersions(text->Text(), local);
    isOutOfDate = !list.hasThisClient;
    if (!list.hasVersions) {
      log::Final(SubSys.Warning() + "Failed to find any remote versions, request text is \"" + text->Text() + "\"");
    }
  } else {
    log::Final(SubSys.Status() + "Failed to check client version, URL = " + address->Text() + ", LocalVersion = " +
               local + ", Error = " + downloader->GetError(0) + " " + downloader->GetErrorMessage(0));
  }
  if (list.hasVersions) {
    s_clientVersionOutOfDate = isOutOfDate;
    s_useCachedClientVersionUntil = Clock::Real() + CACHE_CLIENT_VERSION_RESULT_TIME_SECS;
  }
  a_delegate(list.hasVersions, isOutOfDate);
  if (a_forceClientUpdate && isOutOfDate) QuitForUpdate();
}

void AssetFactoryPatcher::QuitForUpdate() {
  OpenUpdatePage();
  Device::Quit();
}

void AssetFactoryPatcher::OpenUpdatePage() {
  const std::string address = ClientConfig::Get().Get(CLIENT_UPDATE_URL_KEY);
  const std::string package = SettingsPort::Item("proj.PackageName");
  if (!address.empty()) {
    Device::OpenLink(address);
  } else if (!package.empty()) {
    NativeStore::Open(package, "");
  }
}

}  // namespace qorv
