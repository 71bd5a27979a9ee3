/*
 * Drives the game client within the forked process: loads it, waits until its balances agree with
 * the server's books, carries out one deed and keeps stepping frames until the process is killed.
 * Live leads through these stages and reports them as phases on the shared board, where it also
 * waits for the storm's signal. Run supplies the frames while the game starts and while a deed is
 * under way; Settle lets time pass through the test server instead.
 */
#include "Buyer.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <ctime>

#include "Board.h"
#include "Books.h"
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
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"

namespace qorv {

namespace {

using Time = std::chrono::steady_clock;

// False while the game loads or reloads the player; PlayerData may be used once this is true.
bool IsThere() {
  return QorvSimClient::HasInstance() && Current::Player();
}

// Describes the difference between the client's and the server's balances.
std::string Difference() {
  const Books books = Books::Read();
  const PlayerInfoData& info = *PlayerData::Current()->Info;
  // These three balances decide whether client and server agree; an empty text means they do.
  const std::pair<Enums::RTYPE, int64_t> kinds[] = {
      {Enums::RTYPE::TP, books.tp}, {Enums::RTYPE::GOLD, books.gold}, {Enums::RTYPE::DUST, books.dust}};
  std::string text;
  for (const auto& [type, amount] : kinds) {
    const auto balance = info.GetResourceBalance(type);
    if (balance == amount) continue;
    text += fmt::format("{}: client {}, server {}; ", Value(type).ToText(), balance, amount);
  }
  return text;
}

// The rising count gives each save a new value to write.
void SaveAll() {
  static int s_count = 0;
  Preferences::Set("Storm", ++s_count);
  Preferences::Save();
  if (IsThere() && QorvSimClient::Instance()->LocalDataContainer) QorvSimClient::Instance()->LocalDataContainer->Save();
}

}  // namespace

// Also called from the storm's process, so the file can be read while the client writes it. The
// count may therefore drop to 0 for a moment, and callers keep the larger value.
int Buyer::CountSold() {
  const std::string path = OS::GetStableFilesDirectory() + "/DesktopStore.json";
  if (!Files::Exists(path)) return 0;
  try {
    const Json sold = Json::Parse(Files::Read(path));
    return static_cast<int>(sold.Items().size());
  } catch (const std::exception&) {
    return 0;  // the file is being written
  }
}

SeenScreen Buyer::MessageBox() {
  const auto* box = MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>();
  return SeenScreen(box ? &box->Owner() : nullptr);
}

// The condition is tested before each frame, so nothing runs if it already holds.
void Buyer::Run(double a_realSeconds, const std::function<bool()>& a_isDone) {
  Board& board = Board::Shared();
  const Time::time_point end = Time::now() + std::chrono::microseconds(static_cast<int64_t>(1e6 * a_realSeconds));
  for (int i = 0; Time::now() < end && !(a_isDone && a_isDone()); ++i) {
    ::usleep(200);
    // Game time moves in one step of twenty; the other nineteen pass 0 and leave the network real
    // time to answer.
    FrameLoop::Step(i % 20 == 0 ? 0.05f : 0);
    // A sale disappears from the count once the game takes it, so the board keeps the highest
    // count seen.
    board.sold = std::max<int>(board.sold, CountSold());
    if (board.savesAlways && i % 10 == 0 && board.phase == Board::Acting) SaveAll();
  }
}

void Buyer::Live(Deed a_deed) {
  Board& board = Board::Shared();
  TestClock clock;
  clock.SetUtc(DateTime::FromUnixMilliseconds(1000 * static_cast<int64_t>(::time(nullptr))));
  if (Start()) {
    Settle();
    board.phase = Board::Settled;
    while (board.phase != Board::Go) ::usleep(200);
    Do(a_deed);
    // Begin returns once the phase is Acting. A deed that gave up earlier leaves it at Go, and
    // Over then ends the wait in Client::Prepare.
    if (board.phase == Board::Acting) {
      Run(600);
    } else {
      board.phase = Board::Over;
    }
  }
  while (true) ::pause();
}

bool Buyer::Start() {
  Board& board = Board::Shared();
  GameStart::LoadGame();
  constexpr auto c_longest = std::chrono::seconds(60);
  for (const Time::time_point start = Time::now(); !IsThere() && Time::now() - start < c_longest;) {
    // Returns as soon as the player exists; otherwise quitting and message boxes are checked about
    // once a second.
    Run(1, IsThere);
    if (std::ranges::count(Device::Actions(), DeviceAction::Quit, &DeviceAction::kind) > 0) {
      // The phase stays at Starting here; Client::Settle recognises this end by hasLeft.
      board.hasLeft = true;  // the player was informed that the server is not reachable, and quits
      return false;
    }
    const SeenScreen box = MessageBox();
    if (!IsThere() && box.IsOpen()) box.Press("Buttons/Go");
  }
  if (IsThere()) return true;
  board.AddFault("the game does not start");
  board.phase = Board::Over;
  return false;
}

// Completes everything left over from the last run, until client and server agree.
void Buyer::Settle() {
  constexpr int c_patience = 6;
  std::string fault;
  for (int i = 0; i < c_patience; ++i) {
    TestGameServer::Pass(i == 0 ? 25 : 15);
    if (!IsThere()) continue;  // the player is being reloaded
    ServerActionManager::PushActionsToVTSImmediately();
    TestGameServer::Pass(2);
    // Overwrites the result of the round before, so a difference that clears up later is not
    // reported.
    fault = Difference();
    const size_t owed = TransactionReceiptDB::Instance()->GetOwed().size();
    const int sold = CountSold();
    // Equal balances are not enough: a receipt still owed or a sale not yet taken could change
    // them later.
    if (owed > 0 || sold > 0) fault += fmt::format("{} owed, {} sold", owed, sold);
    if (fault.empty()) break;
  }
  if (!fault.empty()) Board::Shared().AddFault("does not finish: " + fault);
  // The deeds look up articles and shelves, so the store gets up to 300 passes to start.
  for (int i = 0; i < 300 && !CatalogManager::Instance()->IsStoreStarted(); ++i) TestGameServer::Pass(1);
}

}  // namespace qorv
