// The coin service: stores the balances of the client's ledger. The player's record may be newer.
#include "server/GameServer.h"

namespace qorv {

static Json GetBalances(ServerCall& a_call) {
  Json balances = Json::Array();
  for (const DatabaseRow& row :
       a_call.server.State().Query("select * from balances where cid = ? order by currency", a_call.Text("cid"))) {
    balances.Add(Json::Object({{"currency", row.Text("currency")}, {"balance", row.Integer("balance")}}));
  }
  return Json::Object({{"result", balances}});
}

static Json UpdateBalanceBatch(ServerCall& a_call) {
  Database& state = a_call.server.State();
  const Json data = a_call.ReadJson("data");
  for (const Json& entry : data["transactions"].Items()) {
    const std::string cid = a_call.Caller().cid;
    if (entry["cid"].AsText() != cid) throw Refusal(1, "The transaction belongs to another player.");
    const std::string currency = entry["currencyType"].AsText().value_or("");
    const int64_t amount = entry["amount"].AsInt64().value_or(0);
    // Skips repeated entries, which clients send after a lost response. A new ledger restarts the sequence with another
    // start time.
    const auto sequence = entry["sequenceId"].AsInt64().value_or(0);
    const auto start = entry["startTime"].AsInt64().value_or(0);
    if (!state
             .Query("select 1 as there from journal where cid = ? and sequence = ? and start = ?", cid, sequence, start)
             .empty()) {
      continue;
    }
    state.Execute("insert into journal values (?, ?, ?)", cid, sequence, start);
    const bool isReset = entry["reset"].AsText() == "true";
    state.Execute(
        "insert into balances values (?, ?, ?) on conflict (cid, currency) do update set "
        "balance = case when ? then excluded.balance else balance + excluded.balance end",
        cid, currency, amount, isReset);
  }
  return Json::Object();
}

void AddCoinCalls(GameServer::Calls& a_platform) {
  a_platform["CoinService/getBalances"] = &GetBalances;
  a_platform["CoinService/updateBalanceBatch"] = &UpdateBalanceBatch;
}

}  // namespace qorv
