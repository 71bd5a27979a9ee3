#include "tools/crash_test/SimulatedPlayer.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <ctime>

#include "client/start/QorvSimClient.h"
#include "driver/TestClock.h"
#include "driver/game/GameStart.h"
#include "driver/servers/TestGameServer.h"
#include "engine/device/Device.h"
#include "engine/storage/Preferences.h"
#include "foundation/files/Files.h"
#include "net/ServerActionManager.h"
#include "platform/device/OS.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "storage/LocalData.h"
#include "store/catalog/CatalogManager.h"
#include "store/purchases/TransactionReceiptDB.h"
#include "tools/crash_test/Balances.h"
#include "tools/crash_test/SharedState.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"

namespace qorv {

namespace {

using Time = std::chrono::steady_clock;

bool IsPlayerLoaded() {
  return QorvSimClient::HasInstance() && Current::Player();
}

// Describes the difference between the client's and the server's balances.
std::string BalanceDifferences() {
  const Balances balances = Balances::Read();
  const PlayerInfoData& info = *PlayerData::Current()->Info;
  const std::pair<Enums::RTYPE, int64_t> kinds[] = {
      {Enums::RTYPE::TP, balances.tp}, {Enums::RTYPE::GOLD, balances.gold}, {Enums::RTYPE::DUST, balances.dust}};
  std::string text;
  for (const auto& [type, amount] : kinds) {
    const auto balance = info.GetResourceBalance(type);
    if (balance == amount) continue;
    text += fmt::format("{}: client {}, server {}; ", Value(type).ToText(), balance, amount);
  }
  return text;
}

void SaveAll() {
  static int s_count = 0;
  Preferences::Set("CrashTest", ++s_count);
  Preferences::Save();
  if (IsPlayerLoaded() && QorvSimClient::Get().LocalDataContainer) QorvSimClient::Get().LocalDataContainer->Save();
}

}  // namespace

int SimulatedPlayer::CountUnprocessedPurchases() {
  const std::string path = OS::GetStableFilesDirectory() + "/DesktopStore.json";
  if (!Files::Exists(path)) return 0;
  try {
    const Json sold = Json::Parse(Files::Read(path));
    return static_cast<int>(sold.Items().size());
  } catch (const std::exception&) {
    return 0;  // the file is being written
  }
}

SeenScreen SimulatedPlayer::MessageBox() {
  const auto* box = MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>();
  return SeenScreen(box ? &box->Owner() : nullptr);
}

void SimulatedPlayer::RunFrames(double a_realSeconds, const std::function<bool()>& a_isDone) {
  SharedState& state = SharedState::Shared();
  const Time::time_point end = Time::now() + std::chrono::microseconds(static_cast<int64_t>(1e6 * a_realSeconds));
  for (int i = 0; Time::now() < end && !(a_isDone && a_isDone()); ++i) {
    ::usleep(200);
    FrameLoop::Step(i % 20 == 0 ? 0.05f : 0);
    state.sold = std::max<int>(state.sold, CountUnprocessedPurchases());
    if (state.savesAlways && i % 10 == 0 && state.phase == SharedState::Acting) SaveAll();
  }
}

void SimulatedPlayer::Run(PlayerAction a_action) {
  SharedState& state = SharedState::Shared();
  TestClock clock;
  clock.SetUtc(DateTime::FromUnixMilliseconds(1000 * static_cast<int64_t>(::time(nullptr))));
  if (Start()) {
    Settle();
    state.phase = SharedState::Settled;
    while (state.phase != SharedState::Preparing) ::usleep(200);
    Perform(a_action);
    if (state.phase == SharedState::Acting) {
      RunFrames(600);
    } else {
      state.phase = SharedState::Impossible;
    }
  }
  while (true) ::pause();
}

bool SimulatedPlayer::Start() {
  SharedState& state = SharedState::Shared();
  GameStart::LoadGame();
  constexpr auto c_longest = std::chrono::seconds(60);
  for (const Time::time_point start = Time::now(); !IsPlayerLoaded() && Time::now() - start < c_longest;) {
    RunFrames(1, IsPlayerLoaded);
    if (std::ranges::count(Device::Actions(), DeviceAction::Quit, &DeviceAction::kind) > 0) {
      state.hasQuit = true;  // the player was informed that the server is not reachable, and quits
      return false;
    }
    const SeenScreen box = MessageBox();
    if (!IsPlayerLoaded() && box.IsOpen()) box.Press("Buttons/Go");
  }
  if (IsPlayerLoaded()) return true;
  state.AddFault("the game did not start");
  state.phase = SharedState::Impossible;
  return false;
}

// Completes everything left over from the last run, until client and server agree.
void SimulatedPlayer::Settle() {
  constexpr int c_mostTries = 6;
  std::string fault;
  for (int i = 0; i < c_mostTries; ++i) {
    TestGameServer::Pass(i == 0 ? 25 : 15);
    if (!IsPlayerLoaded()) continue;  // the player is being reloaded
    ServerActionManager::PushActionsToVTSImmediately();
    TestGameServer::Pass(2);
    fault = BalanceDifferences();
    const size_t owed = TransactionReceiptDB::Get().GetOwed().size();
    const int sold = CountUnprocessedPurchases();
    if (owed > 0 || sold > 0) fault += fmt::format("{} undelivered, {} unprocessed purchases", owed, sold);
    if (fault.empty()) break;
  }
  if (!fault.empty()) SharedState::Shared().AddFault("client and server differ: " + fault);
  for (int i = 0; i < 300 && !CatalogManager::Get().IsStoreStarted(); ++i) TestGameServer::Pass(1);
}

}  // namespace qorv
