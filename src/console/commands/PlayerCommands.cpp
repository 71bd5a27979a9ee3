/*
 * Lists players known to the server and loads or replays their battle records. FetchPlayerList
 * must come first: its response fills s_playersOnServer, and the printed position of a player is
 * the index that FetchPlayerBattleRecords expects. Fetching by name needs no list. The records
 * themselves are held and replayed by the attack ledger, to which the remaining commands delegate.
 */
#include "console/commands/PlayerCommands.h"

#include <optional>
#include <vector>

#include "console/CSR.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "foundation/text/Fill.h"
#include "foundation/text/Numbers.h"
#include "net/QVServiceClient.h"
#include "simulation/combat/reports/AttackLedgerManager.h"

namespace qorv {

QORV_DESCRIBE(PlayerCommands) {
  Command(type, "SeedMatchmaking", &Self::SeedMatchmaking, "SeedMatchmaking");
  Command(type, "FetchPlayerList", &Self::FetchPlayerList,
          "FetchPlayerList <max> - Load IDs for up to 'max' players from each pvp band")
      .Parameter("a_maxPerBand");
  // The console name differs from the method name here, so a search for one does not find the
  // other.
  Command(type, "FetchPlayerBattleRecordsByName", &Self::FetchBattleRecordsByName,
          "FetchPlayerBattleRecordsByName <name>")
      .Parameter("a_name");
  Command(type, "FetchPlayerBattleRecords", &Self::FetchPlayerBattleRecords,
          "FetchPlayerBattleRecords <index> - Load battle records for the specified player")
      .Parameter("a_playerIndex");
  Command(type, "ListLoadedRecords", &Self::ListLoadedRecords, "Display a summary of the loaded battle records");
  Command(type, "ReplayRecord", &Self::ReplayRecord, "ReplayRecord <index> - replay a battle record")
      .Parameter("a_index");
}

namespace {

struct ListedPlayer {
  std::string name;
  std::string id;
};
// Lives as long as the program, so the indexes stay usable from one command to the next. Each
// valid response replaces the content, and with it the meaning of every index.
std::vector<ListedPlayer> s_playersOnServer;

// Tests and reports in one step: callers just return on false, because the hint has already been
// printed.
bool HasPlayers() {
  if (s_playersOnServer.empty()) CSR::Status("No player list fetched. Use CSR command FetchPlayerList <max>");
  return !s_playersOnServer.empty();
}

void OutputPlayerList() {
  if (!HasPlayers()) return;
  for (size_t i = 0; i < s_playersOnServer.size(); ++i) {
    // Numbers start at 0, to match the index that FetchPlayerBattleRecords takes.
    CSR::Status(Fill("{0}. {1} ({2})", i, s_playersOnServer[i].name, s_playersOnServer[i].id));
  }
  CSR::Status(Fill("--- {0} player(s)", s_playersOnServer.size()));
}

// The response is a list of "name|id". If it has another format, the old list is kept.
void OnFetchPlayerListResponse(const QVServiceClient::ServiceResponse* a_response) {
  // A missing response and one of another format both end up as an empty optional, so a single
  // check covers them.
  const auto players = a_response ? a_response->Get<std::optional<std::vector<std::string>>>() : std::nullopt;
  if (!players) return CSR::Error("The server sent no player list");
  s_playersOnServer.clear();
  for (const std::string& player : *players) {
    const size_t bar = player.find('|');
    // Entries without a bar are skipped, which means that positions count the accepted entries and
    // not those in the response.
    if (bar == std::string::npos) continue;
    const size_t end = player.find('|', bar + 1);
    // For "Ana|42|x" the bars are at 3 and 6, so the name is "Ana" and the ID is the 2 characters
    // from position 4, "42". Without a second bar, end is npos and the length becomes huge; substr
    // then stops at the end of the text.
    s_playersOnServer.push_back({player.substr(0, bar), player.substr(bar + 1, end - bar - 1)});
  }
  OutputPlayerList();
}

}  // namespace

void PlayerCommands::SeedMatchmaking() {
  // There is no callback, so the message below concerns a request that could not be sent, not the
  // server's answer.
  const bool isSent = QVServiceClient::Request("PlayerDataStore/CSRSeedMatchmaking", {}, nullptr);
  if (!isSent) CSR::Status("Failed to seed player list");
}
void PlayerCommands::FetchPlayerList(int32_t a_maxPerBand) {
  const bool isSent = QVServiceClient::Request(
      "PlayerDataStore/CSRGetPlayerList", {{"a_maxPerBand", qorv::ToText(a_maxPerBand)}}, &OnFetchPlayerListResponse);
  if (!isSent) CSR::Status("Failed to request player list");
}

void PlayerCommands::FetchBattleRecordsByName(const std::string& a_name) {
  ConsoleGame::Ledger().CSRFetchBattleRecordsByName(a_name);
}
void PlayerCommands::FetchPlayerBattleRecords(int32_t a_playerIndex) {
  if (!HasPlayers()) return;
  // std::ssize is signed, so the comparison with a signed index needs no conversion. With 3
  // players, 0 to 2 pass.
  if (a_playerIndex < 0 || a_playerIndex >= std::ssize(s_playersOnServer)) {
    return CSR::Status("Player index out of range");
  }
  const ListedPlayer& player = s_playersOnServer[a_playerIndex];
  ConsoleGame::Ledger().CSRFetchPlayerBattleRecords(player.id, player.name);
}
void PlayerCommands::ListLoadedRecords() {
  ConsoleGame::Ledger().CSROutputBattleLedgerSummary();
}
void PlayerCommands::ReplayRecord(int32_t a_index) {
  // The result is dropped: the game is accessed before the ledger starts the replay.
  ConsoleGame::Game();
  ConsoleGame::Ledger().CSRReplayRecord(a_index);
}

}  // namespace qorv
