#include "assets/patching/AssetFactoryPatcher.h"

#include <gmock/gmock.h>

#include "engine/content/Asset.h"
#include "engine/storage/Preferences.h"
#include "net/ClientConfig.h"
#include "tests/engine/content/ContentFiles.h"
#include "tests/support/LogLines.h"
#include "tests/support/NewProcess.h"
#include "tests/support/TestContentServer.h"

namespace qorv {
namespace {

using State = PatcherProcessState;
using End = PatcherEndState;
using Verified = VerifyUnlockedContentResult;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

std::vector<Bundle::File> Text(const std::string& a_path, const std::string& a_text, int32_t a_id = 0) {
  return {{a_path, a_id, a_text}};
}

TestBundle Lang(const std::string& a_text = "shipped", int32_t a_version = 1) {
  return {.name = "Lang.ab",
          .files = Text("Strings/Hello.txt", a_text, 7),
          .version = a_version,
          .includedInPlayer = true,
          .alwaysLoaded = true};
}
TestBundle Extra(int32_t a_version = 1) {
  return {.name = "Extra.ab",
          .files = Text("Extra/More.txt", "more", 8),
          .version = a_version,
          .needs = {"Shared.ab"},
          .codes = {"UnlMainGame"}};
}
TestBundle Shared(int32_t a_version = 1) {
  return {.name = "Shared.ab", .files = Text("Extra/Shared.txt", "shared"), .version = a_version};
}

struct Patching {
  const ContentFiles files{{"resources/ReflectionFiles/BaseSingletons.txt", "AssetFactory"},
                           {"resources/ReflectionFiles/DerivedSingletons.txt", "AssetFactoryPatcher"},
                           {"resources/BuiltIn.txt", "built in"}};
  TestContentServer server;
  AssetFactoryPatcher* patcher = nullptr;

  void Begin() {
    ClientConfig::Instance();
    AssetFactoryPatcher::UseBundles = true;
    patcher = AssetFactoryPatcher::Instance();
    ASSERT_TRUE(patcher);
  }
  End Run(State a_step) {
    patcher->ChangeState(a_step);
    server.Frames([&] { return patcher->ProcessState() > State::Dead && patcher->ProcessState() != State::Ready; });
    return patcher->EndState();
  }
  void RunRoutine(Routine a_routine) {
    const RoutineHandle running = patcher->Start(std::move(a_routine));
    server.Frames([&] { return running.Running(); });
  }
  std::string TextOf(int32_t a_id) {
    const Ref<TextResource> text = patcher->LoadAsset<TextResource>(a_id);
    return text ? std::string(text->Text()) : "none";
  }
};
struct PatcherTest : testing::Test, Patching {
  using Patching::Run;
};

TEST_F(PatcherTest, TakesOneFrameForEachState) {
  Begin();
  patcher->ChangeState(State::Dead);
  EXPECT_EQ(patcher->ProcessState(), State::Ready);
  patcher->ChangeState(State::Initialize);
  EXPECT_EQ(patcher->ProcessState(), State::Initialize);
  patcher->ChangeState(State::LoadPlayerBundles);  // ignored while another step is running
  FrameLoop::Step(0.02f);
  EXPECT_EQ(patcher->ProcessState(), State::Initializing);
  FrameLoop::Step(0.02f);
  EXPECT_EQ(patcher->ProcessState(), State::Ready);
}

TEST_F(PatcherTest, DownloadsAndKeepsNewerRelease) {
  server.Ship({Lang()});
  server.Publish("", {Lang("from the web", 2), Extra(), Shared()});
  Begin();
  EXPECT_EQ(Run(State::LoadPlayerBundles), End::Unknown);
  EXPECT_EQ(patcher->Bundles()->Version(), 0);
  EXPECT_EQ(TextOf(7), "none");  // the asset manifest contains the id, but the bundle is not loaded
  RunRoutine(patcher->Bundles()->LoadBundle("Lang.ab", false, false));
  EXPECT_EQ(TextOf(7), "shipped");

  EXPECT_EQ(Run(State::CheckForPatchOnWeb), End::PatchingComplete);
  EXPECT_THAT(server.Asked(), ElementsAre("/Root.ab", "/Lang.ab"));
  EXPECT_EQ(Preferences::Get("NextRootVersion", 0), 1);
  EXPECT_EQ(Preferences::Get("1.8A_RootVersion", 0), 1);
  EXPECT_EQ(TextOf(7), "from the web");  // the bundle is always loaded

  const std::vector<std::string> codes{"UnlMainGame"};
  EXPECT_TRUE(patcher->IsPatchingNeeded(codes));
  EXPECT_EQ(patcher->VerifyUnlockedContent(), Verified::MissingOptional);
  server.Forget();
  EXPECT_EQ(Run(State::DownloadPatchedBundles), End::PatchingComplete);
  EXPECT_THAT(server.Asked(), UnorderedElementsAre("/Extra.ab", "/Shared.ab"));
  EXPECT_FALSE(patcher->Bundles()->IsBundleLoaded("Extra.ab"));
  EXPECT_FALSE(patcher->IsPatchingNeeded(codes));

  // The next start loads the release from the cache.
  server.Forget();
  EXPECT_EQ(Run(State::LoadPlayerBundles), End::Unknown);
  EXPECT_EQ(patcher->Bundles()->Version(), 1);
  EXPECT_EQ(Run(State::CheckForPatchOnWeb), End::PatchingComplete);
  EXPECT_THAT(server.Asked(), ElementsAre("/Root.ab"));
  EXPECT_EQ(patcher->Bundles()->Version(), 1);  // the manifest has not changed
  EXPECT_EQ(Preferences::Get("NextRootVersion", 0), 2);
  EXPECT_EQ(Preferences::Get("1.8A_RootVersion", 0), 1);
}

// Root bundles in the cache without a stored version were left by a session that was killed. They belong to an older
// release.
TEST_F(PatcherTest, IgnoresUnknownCachedRootBundles) {
  server.Ship({Lang()});
  server.Publish("", {Lang("one", 2)});
  Begin();
  Run(State::LoadPlayerBundles);
  ASSERT_EQ(Run(State::CheckForPatchOnWeb), End::PatchingComplete);
  for (const char* key : {"NextRootVersion", "1.8A_RootVersion"}) Preferences::Delete(key);
  server.Publish("", {Lang("two", 3)});
  Run(State::LoadPlayerBundles);
  EXPECT_EQ(Run(State::CheckForPatchOnWeb), End::PatchingComplete);
  EXPECT_EQ(TextOf(7), "two");
}

TEST(PatcherRestart, KeepsReleaseAfterKill) {
  InNewProcess([] {
    Patching first;
    first.server.Ship({Lang()});
    first.server.Publish("", {Lang("one", 2)});
    first.Begin();
    first.Run(State::LoadPlayerBundles);
    EXPECT_EQ(first.Run(State::CheckForPatchOnWeb), End::PatchingComplete);
    _exit(testing::Test::HasFailure() ? 1 : 0);  // exits without saving anything
  });
  Patching second;
  Network::SetKind(NetworkKind::None);
  second.Begin();
  second.Run(State::LoadPlayerBundles);
  EXPECT_EQ(second.patcher->Bundles()->Version(), 1);
}

TEST_F(PatcherTest, HandlesHundredsOfDependencies) {
  TestContentServer::Release release{Lang()};
  std::vector<std::string> names;
  for (int i = 0; i < 250; ++i) names.push_back("B" + std::to_string(i) + ".ab");
  for (const std::string& name : names) release.push_back({.name = name, .needs = names, .codes = {"UnlMainGame"}});
  server.Ship({Lang()});
  server.Publish("", release);
  Begin();
  Run(State::LoadPlayerBundles);
  Run(State::CheckForPatchOnWeb);
  EXPECT_TRUE(patcher->IsPatchingNeeded(std::vector<std::string>{"UnlMainGame"}));
  EXPECT_EQ(Run(State::DownloadPatchedBundles), End::PatchingComplete);
  EXPECT_EQ(server.Asked("B249.ab").size(), 1u);
}

TEST_F(PatcherTest, FallsBackToPriorRelease) {
  server.Ship({Lang()});
  server.Publish("", {Lang("one", 2)});
  Begin();
  Run(State::LoadPlayerBundles);
  ASSERT_EQ(Run(State::CheckForPatchOnWeb), End::PatchingComplete);
  Run(State::LoadPlayerBundles);
  server.Publish("", {Lang("two", 3)});
  server.Break("Lang.ab");
  EXPECT_EQ(Run(State::CheckForPatchOnWeb), End::PatchingComplete);
  EXPECT_EQ(patcher->Bundles()->Version(), 1);
  // Without a prior release, the step fails. The shipped manifest is loaded again, and it does not contain version 3 of
  // the bundle.
  EXPECT_EQ(Run(State::CheckForPatchOnWeb), End::SuccessfulUpdatesButBundlesStillOutOfDate);
  EXPECT_EQ(patcher->Bundles()->LastErrorCode(), AssetDownloadResultCode::FileNotFound);
  server.Break("Lang.ab", "200 OK");
  EXPECT_EQ(Run(State::DownloadPatchedBundles), End::PatchingComplete);
  EXPECT_EQ(TextOf(7), "two");
}

TEST_F(PatcherTest, DoesNotReuseBundlesOfPriorRelease) {
  server.Ship({Lang()});
  server.Publish("",
                 {Lang("from the web", 2), {.name = "D.ab", .files = Text("D.txt", "D", 9), .alwaysDownloaded = true}});
  server.Break("D.ab");
  Begin();
  Run(State::LoadPlayerBundles);
  EXPECT_EQ(Run(State::CheckForPatchOnWeb), End::SuccessfulUpdatesButBundlesStillOutOfDate);
  Run(State::LoadPlayerBundles);
  RunRoutine(patcher->Bundles()->LoadBundle("Lang.ab", false, false));
  EXPECT_EQ(TextOf(7), "shipped");
  server.Break("D.ab", "200 OK");
  EXPECT_EQ(Run(State::CheckForPatchOnWeb), End::PatchingComplete);  // the new "Lang.ab" is in the cache already
  RunRoutine(patcher->Bundles()->LoadBundle("D.ab", false, false));
  EXPECT_EQ(TextOf(7), "from the web");
  EXPECT_EQ(TextOf(9), "D");
}

TEST_F(PatcherTest, FailsWithoutShippedBundles) {
  Begin();
  EXPECT_EQ(Run(State::LoadPlayerBundles), End::PlayerBundlesIncorrect);
  EXPECT_EQ(patcher->ProcessState(), State::Dead);
}

TEST_F(PatcherTest, FailsWithoutAssetManifest) {
  const LogLines log;
  // A root bundle whose only bundle does not contain the asset manifest.
  BMList list;
  list.items = {New<BMEntry>(uint8_t{1}, "Lang.ab", 1, 1U, 0U)};
  Files::Replace(Folders::Data() + "/Player_Root.ab", Bundle::Write({{"BundleManifest.bytes", 0, list.ToByteArray()}}));
  Begin();
  Run(State::LoadPlayerBundles);
  EXPECT_EQ(patcher->ProcessState(), State::Dead);
  EXPECT_GE(log.Count("Failed to load AssetManifest.bytes from bundle"), 1U);
}

// AssetFactory has loaded the built-in asset manifest before.
TEST_F(PatcherTest, FailsWithDamagedRootBundle) {
  AssetFactory::Instance();
  Files::Replace(Folders::Data() + "/Player_Root.ab", Bundle::Write(Text("Other.bytes", "no manifest")));
  Begin();
  ASSERT_TRUE(patcher->Assets);
  Run(State::LoadPlayerBundles);
  EXPECT_EQ(patcher->ProcessState(), State::Dead);
}

TEST_F(PatcherTest, LoadsAssetsFromBundles) {
  server.Ship({Lang(), {.name = "PE.ab", .files = Text("UI/Tip.txt", "tip", 9), .includedInPlayer = true}});
  Begin();
  Run(State::LoadPlayerBundles);
  std::string answers;
  const LoadDelegate note = [&](EngineObject* a_object) {
    const auto* text = As<TextResource>(a_object);
    answers += (text ? std::string(text->Text()) : "none") + ";";
  };
  RunRoutine(patcher->AsyncLoadAsset<TextResource>(9, note));  // also loads the bundle
  EXPECT_TRUE(patcher->Bundles()->IsBundleLoaded("PE.ab"));
  EXPECT_TRUE(patcher->Bundles()->IsBundleLoaded("Lang.ab"));
  // Only synchronous loads find assets that are not in a bundle.
  EXPECT_EQ(patcher->LoadAsset<TextResource>(std::string_view("BuiltIn.txt"))->Text(), "built in");
  RunRoutine(patcher->AsyncLoadAsset<TextResource>(AssetPath("BuiltIn.txt"), note));
  EXPECT_EQ(answers, "tip;none;");

  RunRoutine(patcher->Bundles()->UnloadAsync());
  EXPECT_EQ(TextOf(9), "none");
  patcher->LoadBundleForAsset(9, true);
  patcher->LoadBundleForAsset(1234, true);
  EXPECT_TRUE(patcher->Bundles()->IsBundleLoading("PE.ab"));
  server.Frames([&] { return patcher->Bundles()->IsBundleLoading("PE.ab"); });
  EXPECT_EQ(TextOf(9), "tip");
}

TEST_F(PatcherTest, ManagesUnlockCodes) {
  Begin();
  const std::vector<std::string> codes{"B", "", "A", "B"}, more{"C"};
  EXPECT_FALSE(patcher->IsPatchingNeeded(codes));  // there is no manifest yet
  EXPECT_EQ(patcher->GetUnlockCodesAsString(", "), "B, A");
  EXPECT_TRUE(patcher->TestUnlockCodes(codes));
  EXPECT_TRUE(patcher->TestUnlockCodes({}));
  EXPECT_FALSE(patcher->TestUnlockCodes(more));
  patcher->RemoveUnlockCodes(std::vector<std::string>{"B", "C"});
  EXPECT_EQ(patcher->GetUnlockCodesAsString(", "), "A");
}

}  // namespace
}  // namespace qorv
