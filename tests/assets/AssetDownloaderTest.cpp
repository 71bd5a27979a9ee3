#include "assets/download/AssetDownloader.h"

#include <gmock/gmock.h>

#include "assets/AssetFactory.h"
#include "assets/bundles/BundleManifest.h"
#include "driver/TestClock.h"
#include "engine/content/Asset.h"
#include "engine/view/Texture.h"
#include "foundation/text/Fill.h"
#include "net/ClientConfig.h"
#include "platform/tasks/Runnable.h"
#include "tests/support/TestContentServer.h"

namespace qorv {
namespace {

using Code = AssetDownloadResultCode;
using testing::HasSubstr;

struct AssetDownloaderTest : testing::Test {
  TestContentServer server;
  std::string seen;
  const std::string root = (ClientConfig::Instance(), AssetFactory::BundleBaseURL());

  Ref<AssetDownloader> Create(float a_timeOut, const std::vector<Ref<AssetDownloadRequest>>& a_requests) {
    const auto note = [this](AssetDownloader&, DownloadEvent a_event) {
      const std::string name = Value(a_event).ToText();
      if (!seen.ends_with(name + ";")) seen += name + ";";
    };
    const Ref<AssetDownloader> downloader = New<AssetDownloader>(note, a_timeOut);
    for (const Ref<AssetDownloadRequest>& request : a_requests) downloader->AddRequest(request);
    return downloader;
  }
  void Run(AssetDownloader& a_downloader, AssetDownloader::RequestCallback a_callback = nullptr) {
    Runnable::Run(a_downloader.BeginAsync(std::move(a_callback)));
    server.Frames([&] { return a_downloader.DownloaderState() != AssetDownloaderState::Completed; });
  }
  Ref<AssetDownloadRequest> Text(const std::string& a_name) const {
    return AssetDownloadRequest::FromUrlNoCaching(AssetType::Text, root, a_name, 0, 0);
  }
  Ref<AssetDownloadRequest> Kept(const std::string& a_name, uint32_t a_crc = 0) const {
    return AssetDownloadRequest::FromUrl(AssetType::AssetBundle, root, a_name, 1, 0, a_crc);
  }
};

TEST_F(AssetDownloaderTest, ReportsResultOfEachRequest) {
  server.Put("/a.txt", "A");
  server.Put("/empty.txt", "");
  server.Put("/A.ab", Bundle::Write({{"a.txt", 0, "A"}}));
  for (const auto& [name, status] : std::map<std::string, std::string>{{"500.txt", "500 Internal Server Error"},
                                                                       {"408.txt", "408 Request Timeout"},
                                                                       {"408.ab", "408 Request Timeout"}}) {
    server.Break(name, status);
  }
  struct Case {
    Ref<AssetDownloadRequest> request;
    float timeOut;
    Code code;
    std::string message;
  };
  const std::string no = "WWW Error downloading asset ";
  const Case cases[] = {
      {Text("a.txt"), -1, Code::None, ""},
      {Text("empty.txt"), -1, Code::None, ""},
      {Text("none.txt"), -1, Code::FileNotFound, no + "none.txt: NotFound [404] from URL " + root},
      {Text("500.txt"), -1, Code::WWWError, no + "500.txt: InternalServerError [500] from URL " + root},
      {Text("408.txt"), 1, Code::LowPriorityTimeOut, "Asset download for 408.txt exceeded requested time out of 1"},
      {Kept("408.ab"), -1, Code::WWWError, no + "408.ab: TimedOut [408] from URL " + root},
      {Kept("A.ab", 5), -1, Code::CrcMismatch, no + "A.ab: CRCMismatch [11] from URL " + root},
      {Kept("A.ab"), -1, Code::None, ""},
      {AssetDownloadRequest::FromUrlNoCaching(AssetType::Texture, root, "a.txt", 0, 0), -1, Code::NullEngineObject,
       "The engine returned a null object for asset type Texture"},
      // File names come from downloaded lists, so they must not lead out of the data folder.
      {AssetDownloadRequest::FromPlayer(AssetType::Text, "ClientConfig.xml"), -1, Code::None, ""},
      {AssetDownloadRequest::FromPlayer(AssetType::Text, "../cache/Downloads/A.ab@1"), -1, Code::FileNotFound,
       no + "../cache/Downloads/A.ab@1: NotFound [404] from URL "},
      {AssetDownloadRequest::FromPlayer(AssetType::Text, "/etc/hostname"), -1, Code::FileNotFound,
       no + "/etc/hostname: NotFound [404] from URL "},
  };
  for (const Case& expected : cases) {
    const Ref<AssetDownloader> downloader = Create(expected.timeOut, {expected.request});
    Run(*downloader);
    const AssetDownloadRequest& request = *expected.request;
    ASSERT_TRUE(request.IsDone()) << request.AssetName;
    EXPECT_EQ(request.Result()->ErrorCode, expected.code) << request.AssetName;
    EXPECT_EQ(request.Result()->ErrorMessage, expected.message);
    // A file that has arrived but is not of the requested type counts as downloaded.
    const bool hasFailed = expected.code != Code::None && expected.code != Code::NullEngineObject;
    EXPECT_EQ(downloader->ErrorCount(), hasFailed) << request.AssetName;
    EXPECT_EQ(downloader->GetError(0), hasFailed ? expected.code : Code::None);
  }
  EXPECT_EQ(cases[0].request->ResultAs<TextResource>()->Text(), "A");
  EXPECT_TRUE(cases[1].request->HasResultObject());
  EXPECT_THROW(cases[0].request->SetResult({Code::Unknown, "again"}), std::logic_error);
  EXPECT_FALSE(Kept("A.ab")->IsWebDownload());
}

TEST_F(AssetDownloaderTest, ContinuesAfterFailure) {
  for (const char* name : {"/a.txt", "/b.txt", "/c.txt"}) server.Put(name, "text");
  const auto requests = [this] { return std::vector{Text("none.txt"), Text("a.txt"), Text("b.txt"), Text("c.txt")}; };

  const Ref<AssetDownloader> parallel = Create(-1, requests());
  Run(*parallel);
  EXPECT_EQ(seen, "Started;Progress;Error;Progress;Exiting;");
  EXPECT_FLOAT_EQ(parallel->GetTotalDownloadProgress(), 0.75f);
  EXPECT_THAT(parallel->ToString(), HasSubstr("NotActive, ItemsInError = 1\n AssetName: none.txt, ErrorCode: File"));

  // Devices with little memory download one file at a time.
  Device::Facts().memoryMegabytes = 512;
  server.Forget();
  seen.clear();
  const Ref<AssetDownloader> sequential = Create(-1, requests());
  Run(*sequential);
  EXPECT_EQ(seen, "Started;Progress;Error;Progress;Error;Progress;Error;Progress;Error;Progress;Exiting;");
  EXPECT_EQ(sequential->TotalItemsDownloaded(), 3);

  // With a timeout, only errors are reported.
  seen.clear();
  Run(*Create(1, {Text("none.txt"), Text("a.txt")}));
  EXPECT_EQ(seen, "Error;");
  seen.clear();
  const Ref<AssetDownloader> empty = Create(-1, {});
  Run(*empty);
  empty->AddRequest(Text("a.txt"));
  EXPECT_EQ(empty->ToString(), "NotActive, ItemsInError = 0");
  EXPECT_EQ(seen, "");
}

TEST_F(AssetDownloaderTest, AllowsCallerToRejectResult) {
  server.Put("/a.txt", "A");
  server.Put("/b.txt", "B");
  const Ref<AssetDownloadRequest> refused = Text("a.txt"), taken = Text("b.txt");
  const Ref<AssetDownloader> downloader = Create(-1, {refused, taken});
  Run(*downloader, [&](AssetDownloader&, AssetDownloadRequest& a_request, bool& a_cancel, std::string& a_reason) {
    a_cancel = &a_request == refused;
    a_reason = "no use";
  });
  EXPECT_EQ(downloader->GetError(0), Code::CancelRequest);
  EXPECT_EQ(downloader->GetErrorMessage(0), "no use");
  EXPECT_FALSE(refused->Result()->Error());
  EXPECT_EQ(taken->ResultAs<TextResource>()->Text(), "B");
}

TEST_F(AssetDownloaderTest, CompletesWhenRoutineIsStopped) {
  const Ref<AssetDownloader> downloader = Create(-1, {Text("a.txt")});
  RoutineHandle running = Runnable::Run(downloader->BeginAsync());
  EXPECT_EQ(downloader->DownloaderState(), AssetDownloaderState::Started);
  running.Stop();
  EXPECT_EQ(downloader->DownloaderState(), AssetDownloaderState::Completed);
  EXPECT_EQ(seen, "Started;Progress;Exiting;");
}

TEST_F(AssetDownloaderTest, RetriesOnceIfBundleIsNotCached) {
  TestClock clock;
  server.Put("/A.ab", Bundle::Write({{"a.txt", 0, "A"}}));
  DownloadCache::SetLargestSize(0);
  const Ref<AssetDownloadRequest> request = Kept("A.ab");
  const Ref<AssetDownloader> downloader = Create(-1, {request});
  Runnable::Run(downloader->BeginAsync());
  for (int i = 0; i < 40000 && !request->IsDone(); ++i) {
    ::usleep(300);
    // Time passes only while the downloader checks whether the bundle is in the cache.
    FrameLoop::Step(server.Asked("A.ab").size() == 1 ? 0.01f : 0.0001f);
  }
  EXPECT_EQ(server.Asked("A.ab").size(), 2U);
  EXPECT_EQ(request->Result()->ErrorCode, Code::UnableToCacheBundle);
}

TEST_F(AssetDownloaderTest, TimesOutAfterDamagedCacheEntry) {
  server.Put("/A.ab", Bundle::Write({{"a.txt", 0, "A"}}));
  Run(*Create(-1, {Kept("A.ab")}));
  Files::Replace(Folders::Cache() + "/Downloads/A.ab@1", "damaged");
  server.Hold();
  const Ref<AssetDownloadRequest> request = Kept("A.ab", 7);
  const Ref<AssetDownloader> downloader = Create(-1, {request});
  Runnable::Run(downloader->BeginAsync());
  for (int i = 0; i < 4000 && !request->IsDone(); ++i) {
    ::usleep(300);
    FrameLoop::Step(0.1f);
  }
  ASSERT_TRUE(request->IsDone());
  EXPECT_EQ(request->Result()->ErrorCode, Code::TimedOut);
}

TEST_F(AssetDownloaderTest, RaisesEventsForWebDownloads) {
  std::string sessions;
  const auto note = [&](const char* a_event) {
    return [this, &sessions, a_event](Object*, const PatchingStatus::PatchEventArgs& a_args) {
      seen += Fill("{0} {1} of {2} KB, {3} percent {4} {5};", a_event, a_args.m_downloadKB,
                   a_args.m_totalDownloadSizeKB, a_args.m_progressPercent, a_args.m_patchingFile, a_args.m_errorCode);
      EXPECT_TRUE(sessions.empty() || sessions == a_args.m_sessionID);
      sessions = a_args.m_sessionID;
    };
  };
  PatchingStatus::PatchingStarted.Add(nullptr, note("started"));
  PatchingStatus::PatchingProgress.Add(nullptr, note("progress"));
  PatchingStatus::PatchingComplete.Add(nullptr, note("complete"));
  const TestContentServer::Release release = {
      {.name = "Extra.ab", .files = {{"a.txt", 0, "A"}}, .size = 1'000'000, .needs = {"Shared.ab"}, .codes = {"Unl"}},
      {.name = "Shared.ab", .files = {{"b.txt", 0, "B"}}, .size = 24'000}};
  server.Publish("", release);
  const auto packed = TestContentServer::Pack(release, "Root.ab");
  const Ref<BundleManifest> manifest = New<BundleManifest>();
  manifest->Load(*Bundle::Open(packed.back().second)->Load<TextResource>("BundleManifest.bytes"), ManifestType::BINARY,
                 1);
  const RoutineHandle running = Runnable::Run(manifest->DownloadContent({"Unl"}));
  server.EndTogether({"Extra.ab", "Shared.ab"});
  server.Frames([&] { return running.Running(); });
  EXPECT_EQ(seen,
            "started 0 of 1000 KB, 0 percent  ;progress 24 of 1000 KB, 2 percent Shared.ab None;"
            "progress 1000 of 1000 KB, 100 percent Extra.ab None;complete 1000 of 1000 KB, 100 percent  ;");
  EXPECT_EQ(sessions.size(), 36U);
}

}  // namespace
}  // namespace qorv
