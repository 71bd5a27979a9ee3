#include "tools/fingers/GameSession.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "assets/AssetFactory.h"
#include "client/start/QorvSimClient.h"
#include "driver/game/HomeState.h"
#include "driver/servers/TestGameServer.h"
#include "engine/content/Content.h"
#include "engine/device/Device.h"
#include "engine/device/Network.h"
#include "engine/scene/Scenes.h"
#include "engine/storage/FileWithCopy.h"
#include "engine/storage/Preferences.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/TownActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "storage/LocalData.h"
#include "tools/fingers/SoundRecorder.h"
#include "ui/base/Screens.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

static LocalServer::Options Options(const std::string& a_player, const std::string& a_content,
                                    const std::string& a_host) {
  LocalServer::Options options{
      .players = {a_player, "Rival", "Baron"}, .content = a_content, .neighbours = true, .offers = true};
  if (!a_host.empty()) options.hostFolder = a_host + "/files";
  return options;
}

static std::string ClockFile() {
  return Folders::Application() + "/clock";
}

GameSession::GameSession(const std::string& a_player, const std::string& a_content, const std::string& a_host)
    : m_server(Options(a_player, a_content, a_host)) {
  if (!a_host.empty())
    Device::Facts().deviceId = "play_client " + Folders::Application();  // a different account from the host's
  const int64_t before = Files::Exists(ClockFile()) ? std::atoll(Files::Read(ClockFile()).c_str()) : 0;
  m_clock.SetUtc(std::max(DateTime::FromUnixMilliseconds(before), m_server.Now()));
  SyncClocks();
}

GameSession::~GameSession() {
  FrameLoop::SetPaused(true);  // saves the player's data
  Pass(1);
  FrameLoop::Finish();
}

// A player who skips the first session has not named his town. It is named after his folder, so that several players
// can be told apart.
static void NameTown() {
  const PlayerData* player = PlayerData::Current();
  if (!player || player->Town->TownName != "Home") return;
  const std::string name = std::filesystem::path(Folders::Application()).filename();
  QorvUserManager::Get().UpdateLocalPlayerHandle(
      name, "",
      [name](PlayerHandleResult a_result) {
        if (a_result != PlayerHandleResult::Success) return;
        PlayerData::Current()->Town->TownName = name;
        const auto action = New<CommitTownNameAction>();
        action->m_name = name;
        action->m_initialNaming = true;
        ServerActionManager::SendAction(action);
        if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->RefreshPlayerTownNameDisplay();
      },
      nullptr);
  GameSession::Pass(3);
}

void GameSession::Start() {
  Network::SetKind(NetworkKind::Local);
  Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
  Content::SetFolder("content");
  AssetFactory::Instance();
  Scenes::Load("MainMenu");
  const auto isPlayerLoaded = [] { return QorvSimClient::HasInstance() && Current::Player(); };
  for (int i = 0; i < 60 && !isPlayerLoaded(); ++i) Pass(1);
  Pass(5);
  NameTown();
}

void GameSession::Pass(float a_seconds, float a_frame) {
  if (SoundRecorder::IsOpen())
    a_frame = std::min(a_frame, 1.0f / 60);  // sounds start at frames, so frames must be short
  const int frames = std::max(1, static_cast<int>(a_seconds / a_frame + 0.5f));
  for (int i = 0; i < frames; ++i) TestGameServer::Step(a_frame);
}

void GameSession::Forward(int32_t a_seconds) {
  m_clock.Pass(a_seconds);
  SyncClocks();
  Pass(1);
}

void GameSession::Suspend(int32_t a_seconds) {
  FrameLoop::SetFocus(false);
  FrameLoop::SetPaused(true);
  Pass(0.1f);
  m_clock.Pass(a_seconds);
  SyncClocks();
  FrameLoop::SetPaused(false);
  FrameLoop::SetFocus(true);
  Pass(1);
}

void GameSession::SyncClocks() {
  const double ahead = (m_clock.Utc() - m_server.Now()).TotalSeconds();
  if (ahead >= 1) m_server.Forward(static_cast<int32_t>(ahead));
  if (ahead < 0) {            // another player on this server has advanced the clock
    TestGameServer::Step(0);  // pending requests must not time out
    m_clock.Pass(-ahead);
  }
  Files::Replace(ClockFile(), std::to_string(m_clock.Utc().ToUnixMilliseconds()));
}

void GameSession::RestartServer() {
  m_server.Kill();
  m_server.Start();
  SyncClocks();
}

void GameSession::CopyTo(const std::string& a_folder) {
  namespace fs = std::filesystem;
  // Loads the daily offers, so that both copies have the same.
  for (const char* store : {"RequestTokenStoreData", "RequestDailyDustStoreRefresh"}) {
    ServerActionManager::SendVTSRequest(std::string("QorvStoreAPI/") + store, {}, nullptr);
  }
  HomeState::SendActions([](float a_seconds) { Pass(a_seconds); });
  QorvSimClient::Get().LocalDataContainer->Save();
  Preferences::Save();
  FileWithCopy::WaitForDisk();  // its worker renames files
  fs::remove_all(a_folder);
  fs::create_directories(a_folder);
  for (const char* part : {"files", "cache", "clock", "display"}) {
    fs::copy(Folders::Application() + "/" + part, a_folder + "/" + part, fs::copy_options::recursive);
  }
}

}  // namespace qorv
