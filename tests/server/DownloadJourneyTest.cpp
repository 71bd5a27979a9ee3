// From downloading the content to the first won fight.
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
#include "foundation/json/Json.h"
#include "localisation/LocalizationText.h"
#include "net/PersistManager.h"
#include "tests/server/Journey.h"
#include "tests/support/NewProcess.h"

namespace qorv {
namespace {

namespace fs = std::filesystem;

void CopyScene(const std::string& a_scene, const std::string& a_folder) {
  fs::create_directories(a_folder);
  fs::copy_file("content/scenes/" + a_scene + ".scene", a_folder + "/" + a_scene + ".scene");
}

// Returns the content that ships with the program, which does not include the game's scene.
std::string ContentOfProgram() {
  const std::string folder = Folders::Cache() + "/program";
  CopyScene("PatchingScene", folder + "/scenes");
  fs::create_directory_symlink(fs::absolute("content/resources"), folder + "/resources");
  return folder;
}

// Returns the content of a release. Each folder is a bundle that the bundle of the game's scene requires, because
// assets that are loaded over several frames are searched only there.
std::string ContentOfRelease() {
  const std::string folder = Folders::Cache() + "/release";
  CopyScene("MainMenu", folder + "/bundles/Main");
  fs::create_directories(folder + "/resources");
  Json needed = Json::Array();
  for (const fs::directory_entry& entry : fs::directory_iterator("content/resources")) {
    const std::string name = entry.path().filename();
    if (entry.is_directory()) needed.Add(name + ".ab");
    const std::string place = folder + (entry.is_directory() ? "/bundles/" : "/resources/") + name;
    fs::copy(entry, place, fs::copy_options::recursive);
  }
  const Json main = Json::Object({{"m_name", "Main.ab"},
                                  {"m_version", 1},
                                  {"m_requiredBundleNames", needed},
                                  {"m_requiredCodes", Json::Array({"UnlMainGame"})}});
  Files::Replace(folder + "/bundles.json", Json::Object({{"items", Json::Array({main})}}).ToText());
  return folder;
}

void Pack(const std::string& a_content, const std::string& a_release) {
  InNewProcess([&] {
    ASSERT_TRUE(PackContent(a_content, a_release));
    WriteRootBundles(a_content, a_release);
  });
}

TEST(DownloadJourney, ReachesFirstFight) {
  const std::string content = ContentOfRelease();
  const std::string release = Folders::Cache() + "/packed";
  Pack(content, release);
  const std::string shipped = Folders::Cache() + "/shipped";
  fs::copy(release, shipped);
  constexpr int32_t c_added = 7999999;  // a screen that was added after the program was shipped
  Files::Replace(content + "/bundles/UI/AddedUI.tree", R"({"name": "AddedUI", "id": 7999999})");
  Pack(content, release);
  const DateTime now = Clock::Utc();
  const LocalServer server({.content = Journey::ContentWith({Journey::StrongArmy()}), .bundles = release});
  TestClock clock;
  clock.SetUtc(now);
  Network::SetKind(NetworkKind::Local);
  Display::SetSize(1136, 640);
  Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
  for (const char* file : {"Manifest.ab", "Player_Root.ab"}) {
    fs::copy_file(shipped + "/" + file, Folders::Data() + "/" + file);
  }
  Content::SetFolder(ContentOfProgram());
  StartupClient::Install();
  AssetFactory::Instance();
  Scenes::Load("PatchingScene");

  Journey::WaitForTown();
  ASSERT_EQ(Scenes::ActiveName(), "MainMenu");
  EXPECT_EQ(AssetFactoryPatcher::Instance()->Bundles()->GetBundleNameForScene("MainMenu"), "Main.ab");
  EXPECT_TRUE(AssetFactory::Get().LoadAsset<SceneObject>(c_added));
  // The login was complete before the scene was loaded.
  EXPECT_FALSE(PersistManager::Get().MessageConfirmAccountTakeoverNewAccountValid->Text().empty());
  EXPECT_GT(Journey::WinFirstFight(), 0);
}

}  // namespace
}  // namespace qorv
