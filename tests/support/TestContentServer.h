// A local stand-in for the servers that content is downloaded from. Also writes the bundles that ship with the program.
// The client's configuration ("1.8a") points to it, and the connection counts as good Wi-Fi.
//
//   TestContentServer server;
//   server.Ship({{.name = "Lang.ab", .files = {{"Strings/Global.txt", 0, "..."}}, .alwaysLoaded = true}});
//   server.Publish("r12", {..., {.name = "Extra.ab", .files = {...}, .codes = {"UnlMainGame"}}});
//   server.Frames([&] { return patcher.ProcessState() != PatcherProcessState::Ready; });
//   EXPECT_EQ(server.Asked("Extra.ab").size(), 1U);
//
// The first bundle of a release also contains the table of template ids.
#pragma once

#include <unistd.h>

#include <algorithm>
#include <condition_variable>
#include <future>
#include <mutex>

#include "assets/AssetManifest.h"
#include "assets/BundleList.h"
#include "driver/TestClock.h"
#include "engine/content/Bundle.h"
#include "engine/device/Device.h"
#include "engine/device/Network.h"
#include "engine/frame/FrameLoop.h"
#include "engine/net/DownloadCache.h"
#include "engine/net/Transfers.h"
#include "engine/net/WebRequest.h"
#include "foundation/files/Cipher.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/Reachability.h"
#include "server/Listener.h"

namespace qorv {

struct TestBundle {
  std::string name;  // such as "Extra.ab"
  std::vector<Bundle::File> files = {};
  int32_t version = 1;
  uint32_t size = 0;  // as given in the manifest; 0: the real size
  bool includedInPlayer = false;
  bool alwaysLoaded = false;
  bool alwaysDownloaded = false;
  std::vector<std::string> needs = {};
  std::vector<std::string> codes = {};
};

class TestContentServer {
 public:
  using Release = std::vector<TestBundle>;

  TestClock clock;

  TestContentServer() : m_server([this](const Listener::Request& a_request) { return Answer(a_request); }) {
    Folders::Set({Folders::Files(), Folders::Cache(), Folders::Files() + "/data", "", Folders::Application()});
    Files::MakeFolders(Folders::Data());
    Configure();
    Network::SetKind(NetworkKind::Local);
    Device::Facts().memoryMegabytes = 4096;
    Put("/qvncsi.txt", Reachability::c_marker);
  }
  ~TestContentServer() { LetGo(); }

  // Writes the client's configuration. `a_more` adds entries such as "<ClientUpdateURL>...</ClientUpdateURL>".
  void Configure(const std::string& a_more = "") const {
    const std::string root = m_server.Address("");
    Files::Replace(Folders::Data() + "/ClientConfig.xml",
                   "<Configuration><AppVersion>1.8a</AppVersion><NCSIUrl>" + root + "</NCSIUrl><BundleBaseURL>" + root +
                       "/{0}</BundleBaseURL><ClientVersionURL>" + root + "/versions.txt</ClientVersionURL>" + a_more +
                       "</Configuration>");
  }

  // Installs the bundles with `includedInPlayer` as part of the program, and the root bundle that lists all bundles.
  void Ship(const Release& a_release) const {
    for (const auto& [name, bytes] : Pack(a_release, "Player_Root.ab")) {
      const auto bundle = std::ranges::find(a_release, name, &TestBundle::name);
      const bool isShipped = bundle == a_release.end() || bundle->includedInPlayer;
      if (isShipped) Files::Replace(Folders::Data() + "/" + name, bytes);
    }
  }
  // Offers a release for download. The release without a name is served from the base folder.
  void Publish(const std::string& a_name, const Release& a_release) {
    const std::string folder = a_name.empty() ? "/" : "/" + a_name + "/";
    for (const auto& [name, bytes] : Pack(a_release, "Root.ab")) Put(folder + name, bytes);
  }
  // Serves `a_body` under the path; "/versions.txt" is the list of versions.
  void Put(const std::string& a_path, const std::string& a_body) {
    std::lock_guard lock(m_lock);
    m_files[a_path] = a_body;
  }
  // Answers every download of files with this name with `a_status`, until it is set to "200 OK" again.
  void Break(const std::string& a_name, const std::string& a_status = "404 Not Found") {
    std::lock_guard lock(m_lock);
    m_statuses[a_name] = a_status;
  }

  // Returns the paths of all downloads of files with this name, or of all bundles if it is empty. Requests for a file's
  // size do not count.
  std::vector<std::string> Asked(const std::string& a_name = "") {
    std::lock_guard lock(m_lock);
    std::vector<std::string> found;
    for (const std::string& path : m_asked) {
      if (a_name.empty() ? path.ends_with(".ab") : path.ends_with("/" + a_name)) found.push_back(path);
    }
    return found;
  }
  void Forget() {
    std::lock_guard lock(m_lock);
    m_asked.clear();
  }

  // Runs frames while `a_test` returns true. While requests are pending, the clock hardly advances, so that the speed
  // of the machine does not matter.
  template <class Test>
  static void Frames(Test a_test) {
    for (int i = 0; i < 40000 && a_test(); ++i) {
      const bool isBusy = !WebRequest::UnfinishedUrls().empty();
      if (isBusy) ::usleep(100);
      FrameLoop::Step(isBusy ? 0.0001f : 0.02f);
    }
  }
  // Runs frames until the downloads of all these bundles have been requested, then lets them finish within the same
  // frame, which is the next one. No other downloads may be pending.
  void EndTogether(const std::vector<std::string>& a_names, int32_t a_version = 1) {
    SetHeld(true);
    const auto isAsked = [this](const std::string& a_name) { return !Asked(a_name).empty(); };
    Frames([&] { return !std::ranges::all_of(a_names, isAsked); });
    LetGo();
    const auto isKept = [&](const std::string& a_name) { return DownloadCache::Contains(a_name, a_version); };
    for (int i = 0; i < 40000 && !std::ranges::all_of(a_names, isKept); ++i) ::usleep(300);
    std::promise<void> done;
    Transfers::RunOnDiskThread([&] { done.set_value(); });
    done.get_future().wait();
  }
  // Delays the responses to all bundle downloads until LetGo is called.
  void Hold() { SetHeld(true); }
  void LetGo() { SetHeld(false); }

  // Returns the files of a release by name, with the manifest in the root bundle `a_root`.
  static std::vector<std::pair<std::string, std::string>> Pack(const Release& a_release, const std::string& a_root) {
    AMList ids;
    for (const TestBundle& bundle : a_release) {
      for (const Bundle::File& file : bundle.files) {
        if (file.id != 0) ids.items.push_back({file.id, file.path});
      }
    }
    std::vector<std::pair<std::string, std::string>> packed;
    BMList list;
    for (const TestBundle& bundle : a_release) {
      std::vector<Bundle::File> files = bundle.files;
      if (packed.empty()) files.push_back({"Common/AssetManifest.bytes", 0, ids.ToByteArray()});
      packed.emplace_back(bundle.name, Bundle::Write(files));
      const std::string& bytes = packed.back().second;
      const auto size = static_cast<uint32_t>(bytes.size());
      const Ref<BMEntry> entry = New<BMEntry>(static_cast<uint8_t>(packed.size()), bundle.name, bundle.version,
                                              bundle.size != 0 ? bundle.size : size, Cipher::Crc32(bytes));
      entry->m_includedInPlayer = bundle.includedInPlayer;
      entry->m_alwaysLoaded = bundle.alwaysLoaded;
      entry->m_alwaysDownloaded = bundle.alwaysDownloaded;
      entry->m_requiredBundleNames = bundle.needs;
      entry->m_requiredCodes = bundle.codes;
      for (const Bundle::File& file : files) {
        const AssetPath path(file.path);
        if (path.IsScene()) {
          entry->m_zscenes.push_back(path.FileNameWithoutExtension());
        } else {
          entry->m_zassets.push_back(path.FileName());
        }
      }
      list.items.push_back(entry);
    }
    packed.emplace_back(a_root, Bundle::Write({{"BundleManifest.bytes", 0, list.ToByteArray()}}));
    return packed;
  }

 private:
  void SetHeld(bool a_isHeld) {
    std::lock_guard lock(m_lock);
    m_isHeld = a_isHeld;
    m_released.notify_all();
  }

  Listener::Reply Answer(const Listener::Request& a_request) {
    std::unique_lock lock(m_lock);
    const std::string path = a_request.Path();
    const auto status = m_statuses.find(a_request.Name());
    const auto file = m_files.find(path);
    const bool isThere = file != m_files.end();
    if (isThere && a_request.headers.contains("range")) {
      return {.status = "206 Partial Content",
              .headers = "Content-Range: bytes 1-2/" + std::to_string(file->second.size()) + "\r\n",
              .body = "12"};
    }
    if (!a_request.headers.contains("range")) m_asked.push_back(path);
    if (status != m_statuses.end() && status->second != "200 OK") return {.status = status->second};
    if (!isThere) return {.status = "404 Not Found"};
    Listener::Reply reply{.body = file->second};
    m_released.wait(lock, [&] { return !m_isHeld || !path.ends_with(".ab"); });
    return reply;
  }

  std::mutex m_lock;
  std::condition_variable m_released;
  bool m_isHeld = false;
  std::map<std::string, std::string> m_files;     // by path
  std::map<std::string, std::string> m_statuses;  // by file name
  std::vector<std::string> m_asked;               // paths
  Listener m_server;
};

}  // namespace qorv
