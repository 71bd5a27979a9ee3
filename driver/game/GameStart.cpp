#include "driver/game/GameStart.h"

#include <filesystem>

#include "assets/AssetFactory.h"
#include "client/start/QorvSimClient.h"
#include "driver/servers/TestGameServer.h"
#include "engine/content/Content.h"
#include "engine/device/Network.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Display.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "simulation/game/Current.h"

namespace qorv {

void GameStart::StartClient() {
  LoadGame();
  WaitForTown();
}
void GameStart::LoadGame(const char* a_scene) {
  Network::SetKind(NetworkKind::Local);
  Display::SetSize(1136, 640);
  Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
  Content::SetFolder("content");
  AssetFactory::Instance();
  Scenes::Load(a_scene);
}
void GameStart::WaitForTown() {
  TestGameServer::Frames([] { return !QorvSimClient::HasInstance() || !Current::Player(); });
  TestGameServer::Pass(5);
}

std::string GameStart::ContentWith(const std::vector<Edit>& a_edits) {
  namespace fs = std::filesystem;
  const std::string folder = Folders::Cache() + "/content";
  fs::create_directories(folder + "/players");
  for (const fs::directory_entry& entry : fs::directory_iterator("content")) {
    const fs::path link = folder / entry.path().filename();
    if (!fs::exists(link)) fs::create_symlink(fs::absolute(entry.path()), link);
  }
  for (const fs::directory_entry& entry : fs::directory_iterator("content/players")) {
    std::string player = Files::Read(entry.path());
    for (const Edit& edit : a_edits) {
      if (entry.path().stem() != edit.player) continue;
      for (size_t at = 0; (at = player.find(edit.from, at)) != std::string::npos; at += edit.to.size()) {
        player.replace(at, edit.from.size(), edit.to);
      }
    }
    Files::Replace(folder + "/players/" + entry.path().filename().string(), player);
  }
  return folder;
}

void GameStart::ReplaceContent(const std::string& a_file, const std::string& a_text) {
  const std::string folder = a_file.substr(0, a_file.find('/'));
  const std::string copy = Folders::Cache() + "/content/";
  if (std::filesystem::is_symlink(copy + folder)) {
    std::filesystem::remove(copy + folder);
    std::filesystem::copy("content/" + folder, copy + folder, std::filesystem::copy_options::recursive);
  }
  Files::Replace(copy + a_file, a_text);
}

}  // namespace qorv
