#include "assets/patching/UnlockManager.h"

#include <gtest/gtest.h>

#include "assets/patching/AssetFactoryPatcher.h"
#include "assets/startup/UIPatching.h"
#include "engine/scene/Scenes.h"
#include "net/ClientConfig.h"
#include "tests/engine/content/ContentFiles.h"
#include "tests/support/TestContentServer.h"

namespace qorv {
namespace {

TEST(UnlockManager, ShowsPatchingSceneForMissingContent) {
  const ContentFiles files{{"resources/ReflectionFiles/BaseSingletons.txt", "AssetFactory"},
                           {"resources/ReflectionFiles/DerivedSingletons.txt", "AssetFactoryPatcher"},
                           {"scenes/Town.scene", "[]"},
                           {"scenes/PatchingScene.scene", "[]"}};
  TestContentServer server;
  server.Ship({{.name = "Lang.ab", .includedInPlayer = true, .codes = {"UnlLogin"}},
               {.name = "Event.ab", .codes = {"UnlEvent"}}});
  ClientConfig::Instance();
  AssetFactoryPatcher::UseBundles = true;
  AssetFactoryPatcher& patcher = *AssetFactoryPatcher::Instance();
  UnlockManager& manager = UnlockManager::Get();
  const std::vector<std::string> login{"UnlLogin"}, event{"UnlEvent"};
  std::string heard;
  const auto listen = [&] {
    UnlockManager::OnPatchingFinished.Add(nullptr, [&](bool a_ran) { heard += a_ran ? "ran;" : "not needed;"; });
  };

  listen();
  EXPECT_FALSE(manager.CheckForPatchingUpdate(false, event));  // no bundles are loaded yet
  EXPECT_TRUE(patcher.TestUnlockCodes(event));
  patcher.ClearUnlockCodes();
  patcher.ChangeState(PatcherProcessState::LoadPlayerBundles);
  server.Frames([&] { return patcher.ProcessState() != PatcherProcessState::Ready; });
  EXPECT_FALSE(manager.CheckForPatchingUpdate(false, login));
  EXPECT_FALSE(manager.CheckForPatchingUpdate(true, login));  // on the device, but not loaded
  EXPECT_EQ(heard, "not needed;");                            // the listener was called only once

  Scenes::Load("Town");
  FrameLoop::Step(0.02f);
  listen();
  EXPECT_TRUE(manager.CheckForPatchingUpdate(false, event));
  FrameLoop::Step(0.02f);
  EXPECT_EQ(Scenes::ActiveName(), "PatchingScene");
  EXPECT_EQ(UIPatching::DestinationSceneName, "Town");
  EXPECT_EQ(heard, "not needed;");
  UIPatching::OnPatchingFinished.Raise();
  UIPatching::OnPatchingFinished.Raise();
  EXPECT_EQ(heard, "not needed;ran;");
}

}  // namespace
}  // namespace qorv
