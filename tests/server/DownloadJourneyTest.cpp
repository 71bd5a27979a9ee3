// From the download of the content to a fight that is won.
#include <gtest/gtest.h>

#include <filesystem>

#include "assets/AssetFactory.h"
#include "assets/RootBundles.h"
#include "assets/patching/AssetFactoryPatcher.h"
#include "client/start/StartupClient.h"
#include "engine/content/Content.h"
#include "engine/content/Packer.h"
#include "engine/device/Network.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Display.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "localisation/LocalizationText.h"
#include "net/PersistManager.h"
#include "server/Journey.h"
#include "support/NewProcess.h"

namespace qorv {
namespace {

namespace fs = std::filesystem;

// The content with that scene only. A release has the game's scene in a bundle; the program begins without it.
std::string ContentWithScene(const std::string& a_folder, const std::string& a_place, const std::string& a_scene) {
  const std::string folder = Folders::Cache() + "/" + a_folder;
  fs::create_directories(folder + "/" + a_place);
  fs::create_directory_symlink(fs::absolute("content/resources"), folder + "/resources");
  fs::copy_file("content/scenes/" + a_scene + ".scene", folder + "/" + a_place + "/" + a_scene + ".scene");
  return folder;
}

std::string PackedRelease() {
  const std::string release = Folders::Cache() + "/packed";
  InNewProcess([&] {
    const std::string content = ContentWithScene("release", "bundles/Game", "MainMenu");
    ASSERT_TRUE(PackContent(content, release));
    WriteRootBundles(content, release);
  });
  return release;
}

TEST(DownloadJourney, LeadsToTheFirstFight) {
  const std::string release = PackedRelease();
  const DateTime now = Clock::Utc();
  const LocalServer server({.content = Journey::ContentWith({Journey::StrongArmy()}), .bundles = release});
  TestClock clock;
  clock.SetUtc(now);
  Network::SetKind(NetworkKind::Local);
  Display::SetSize(1136, 640);
  Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
  for (const char* shipped : {"Manifest.ab", "Player_Root.ab"}) {
    fs::copy_file(release + "/" + shipped, Folders::Data() + "/" + shipped);
  }
  Content::SetFolder(ContentWithScene("program", "scenes", "PatchingScene"));
  StartupClient::Install();
  AssetFactory::Instance();
  Scenes::Load("PatchingScene");

  Journey::WaitForTown();
  ASSERT_EQ(Scenes::ActiveName(), "MainMenu");
  EXPECT_EQ(AssetFactoryPatcher::Instance()->Bundles()->GetBundleNameForScene("MainMenu"), "Game.ab");
  // The login came before the scene.
  EXPECT_FALSE(PersistManager::Instance()->MessageConfirmAccountTakeoverNewAccountValid->Text().empty());
  EXPECT_GT(Journey::WinFirstFight(), 0);
}

}  // namespace
}  // namespace qorv
