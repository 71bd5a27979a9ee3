#include "assets/bundles/BundleManifest.h"

#include <gmock/gmock.h>

#include "engine/content/Asset.h"
#include "net/ClientConfig.h"
#include "platform/tasks/Runnable.h"
#include "tests/support/LogLines.h"
#include "tests/support/TestContentServer.h"

namespace qorv {
namespace {

using Result = VerifyUnlockedContentResult;
using testing::ElementsAre;

Ref<BundleManifest> Read(const TestContentServer::Release& a_release) {
  const auto packed = TestContentServer::Pack(a_release, "Root.ab");
  const Ref<BundleManifest> manifest = New<BundleManifest>();
  const Ref<Bundle> root = Bundle::Open(packed.back().second);
  manifest->Load(*root->Load<TextResource>("BundleManifest.bytes"), ManifestType::BINARY, 1);
  return manifest;
}

TEST(BundleManifest, ReportsMissingBundles) {
  using Release = TestContentServer::Release;
  struct Case {
    const char* what;
    Release release;
    Result without;
    Result with;  // with the unlock code "A"
  };
  const TestBundle missing{.name = "M.ab", .codes = {"B"}};
  const Case cases[] = {
      {"ships with the program",
       {{.name = "A.ab", .includedInPlayer = true, .codes = {"A"}}},
       Result::Valid,
       Result::Valid},
      {"belongs to the code", {{.name = "A.ab", .codes = {"B", "A"}}}, Result::Valid, Result::MissingOptional},
      {"belongs to another code", {missing}, Result::Valid, Result::Valid},
      {"is needed by one of the code",
       {{.name = "A.ab", .includedInPlayer = true, .needs = {"Gone.ab", "M.ab"}, .codes = {"A"}}, missing},
       Result::Valid,
       Result::MissingOptional},
      {"is always wanted",
       {{.name = "A.ab", .codes = {"A"}}, {.name = "D.ab", .alwaysDownloaded = true}},
       Result::MissingRequired,
       Result::MissingRequired},
  };
  for (const Case& expected : cases) {
    const Ref<BundleManifest> manifest = Read(expected.release);
    ASSERT_TRUE(manifest->IsValid()) << expected.what;
    EXPECT_EQ(manifest->VerifyContent(), expected.without) << expected.what;
    EXPECT_EQ(manifest->VerifyContent({"A"}), expected.with) << expected.what;
  }
  EXPECT_EQ(New<BundleManifest>()->VerifyContent(), Result::MissingRequired);
}

TEST(BundleManifest, RejectsInvalidLists) {
  const LogLines log;
  const auto isValid = [](const std::string& a_bytes, ManifestType a_type) {
    const Ref<BundleManifest> manifest = New<BundleManifest>();
    manifest->Load(*New<TextResource>(a_bytes), a_type, 1);
    EXPECT_EQ(manifest->VerifyContent() == Result::MissingRequired, !manifest->IsValid());
    return manifest->IsValid();
  };
  EXPECT_TRUE(isValid(R"({"items": [{"m_name": "A.ab", "m_includedInPlayer": true}]})", ManifestType::JSON));
  EXPECT_FALSE(isValid(R"({"items": [{"m_name": "A.ab"}, {"m_name": "A.ab"}]})", ManifestType::JSON));
  EXPECT_FALSE(isValid(R"({"items": [{"m_name": "A.ab", "m_zscenes": ["S", "S"]}]})", ManifestType::JSON));
  EXPECT_FALSE(isValid(R"({"items": [)", ManifestType::JSON));
  EXPECT_FALSE(isValid(std::string(20, '\xff'), ManifestType::BINARY));
  EXPECT_EQ(log.Count("Failed to load BundleList"), 0U);
  EXPECT_FALSE(isValid("null", ManifestType::JSON));
  EXPECT_FALSE(isValid("short", ManifestType::BINARY));
  EXPECT_EQ(log.Count("Failed to load BundleList class from asset."), 2U);
}

struct BundleLoadsTest : testing::Test {
  TestContentServer server;
  Ref<BundleManifest> manifest;

  void Ship(TestContentServer::Release a_release) {
    for (TestBundle& bundle : a_release) bundle.includedInPlayer = true;
    ClientConfig::Instance();
    server.Ship(a_release);
    manifest = Read(a_release);
  }
  void Run(Routine a_routine) {
    const RoutineHandle running = Runnable::Run(std::move(a_routine));
    server.Frames([&] { return running.Running(); });
  }
  std::string Loaded() const {
    std::string names;
    for (const Ref<BMEntry>& entry : manifest->BundleList()) {
      EXPECT_EQ(entry->m_loadedInMemory, static_cast<bool>((*manifest)[entry->m_name]));
      if (entry->m_loadedInMemory) names += entry->m_name.substr(0, 1);
    }
    return names;
  }
};

TEST_F(BundleLoadsTest, LoadsRequiredBundles) {
  Ship({{.name = "A.ab"},
        {.name = "B.ab"},
        {.name = "C.ab"},
        {.name = "L.ab", .alwaysLoaded = true},
        {.name = "S.ab", .files = {{"Levels/Town.scene", 0, "[]"}}},
        {.name = "T.ab", .files = {{"T/t.txt", 0, "T"}}, .needs = {"C.ab", "B.ab"}}});
  Run(manifest->LoadBundle("A.ab", false, false));
  EXPECT_EQ(Loaded(), "AL");
  Run(manifest->LoadBundle("T.ab", true, false));
  EXPECT_EQ(Loaded(), "ABCLT");
  EXPECT_TRUE(manifest->VerifyRequiredBundles("T.ab", true));
  const Ref<TextResource> text = manifest->LoadAsset<TextResource>("t.txt");
  Run(manifest->LoadBundleForScene("Town"));
  EXPECT_EQ(Loaded(), "LS");
  EXPECT_EQ(text->Text(), "T");  // remains loaded
  EXPECT_FALSE(manifest->LoadAsset<TextResource>("t.txt"));
  EXPECT_FALSE(manifest->VerifyRequiredBundles("T.ab", true));

  const Ref<Bundle> before = (*manifest)["S.ab"];
  Run(manifest->LoadBundle("S.ab", true, true));
  EXPECT_TRUE(manifest->IsSceneBundleLoaded("Town"));
  EXPECT_FALSE(before->Loaded());

  const Ref<BundleManifest> next = Read({{.name = "S.ab"}, {.name = "L.ab", .version = 2}, {.name = "N.ab"}});
  EXPECT_EQ((next->InheritState(*manifest)["S.ab"]), (*manifest)["S.ab"]);
  EXPECT_FALSE(next->IsBundleLoaded("L.ab"));
  EXPECT_FALSE(next->IsBundleLoaded("N.ab"));
  Run(next->UnloadAsync());
  manifest->InheritState(*next);  // its own version of L.ab is still loaded
  EXPECT_EQ(Loaded(), "L");
  Run(manifest->UnloadAsync());
  EXPECT_EQ(Loaded(), "");
}

TEST_F(BundleLoadsTest, LoadsBundleOfSceneThatFailedBefore) {
  const TestContentServer::Release release = {
      {.name = "A.ab"},
      {.name = "B.ab"},
      {.name = "S.ab", .files = {{"Levels/Town.scene", 0, "[]"}}, .needs = {"A.ab", "B.ab"}}};
  ClientConfig::Instance();
  server.Publish("", release);
  manifest = Read(release);
  server.Break("B.ab", "500 Broken");
  Run(manifest->LoadBundleForScene("Town"));
  EXPECT_EQ(Loaded(), "AS");
  server.Break("B.ab", "200 OK");
  Run(manifest->LoadBundleForScene("Town"));
  EXPECT_EQ(Loaded(), "ABS");
}

TEST_F(BundleLoadsTest, WaitsForOtherLoadOfSameBundle) {
  Ship({{.name = "A.ab"}});
  RoutineHandle first = Runnable::Run(manifest->LoadBundle("A.ab", false, false));
  const RoutineHandle second = Runnable::Run(manifest->LoadBundle("A.ab", false, false));
  EXPECT_TRUE(manifest->IsBundleLoading("A.ab"));
  first.Stop();  // the second load takes over
  EXPECT_FALSE(manifest->IsBundleLoading("A.ab"));
  server.Frames([&] { return second.Running(); });
  EXPECT_EQ(Loaded(), "A");
}

TEST_F(BundleLoadsTest, DownloadsRequiredBundlesInOrder) {
  const TestContentServer::Release release = {
      {.name = "A.ab", .alwaysDownloaded = true, .needs = {"C.ab"}, .codes = {"Unl"}},
      {.name = "B.ab", .alwaysLoaded = true},
      {.name = "C.ab"},
      {.name = "D.ab", .codes = {"Other"}}};
  ClientConfig::Instance();
  Device::Facts().memoryMegabytes = 512;  // downloads one file at a time
  server.Publish("", release);
  manifest = Read(release);
  Run(manifest->DownloadContent({"Unl"}));
  EXPECT_THAT(server.Asked(), ElementsAre("/A.ab", "/C.ab", "/B.ab"));
  EXPECT_EQ(manifest->VerifyContent({"Unl"}), Result::Valid);
  EXPECT_EQ(Loaded(), "B");

  server.Break("D.ab", "500 Broken");
  Run(manifest->DownloadContent({"Other"}));
  EXPECT_EQ(manifest->LastErrorCode(), AssetDownloadResultCode::WWWError);
  server.Break("D.ab", "200 OK");
  Run(manifest->DownloadContent({"Other"}));
  EXPECT_EQ(manifest->LastErrorCode(), AssetDownloadResultCode::None);
}

}  // namespace
}  // namespace qorv
