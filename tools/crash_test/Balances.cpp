#include "tools/crash_test/Balances.h"

#include <fmt/format.h>

#include <utility>

#include "foundation/files/Folders.h"
#include "foundation/json/Json.h"

namespace qorv {

namespace {

constexpr std::pair<const char*, int64_t Balances::*> c_numbers[] = {
    {"tp", &Balances::tp},         {"gold", &Balances::gold},   {"dust", &Balances::dust},
    {"tokens", &Balances::tokens}, {"given", &Balances::given}, {"crystals", &Balances::crystals},
    {"stored", &Balances::stored}, {"mails", &Balances::mails}, {"gifts", &Balances::gifts},
    {"goods", &Balances::goods},   {"sales", &Balances::sales},
};

int64_t Number(const Json& a_json) {
  return a_json.AsInt64().value_or(0);
}

void ReadTokens(const Json& a_player, Balances& a_balances) {
  for (const char* list : {"AllCitizens", "AllDefenseTowers"}) {
    for (const Json& unit : a_player["Town"][list].Items()) {
      a_balances.tokens += Number(unit["TOK"]);
      a_balances.units += fmt::format("{}:{}/{} ", Number(unit["TID"]), Number(unit["LVL"]), Number(unit["TOK"]));
    }
  }
}

}  // namespace

Database Balances::Open() {
  return Database(Folders::Application() + "/files/server/server.db");
}

Balances Balances::Read() {
  Database database = Open();
  const auto rows = database.Query(
      "select cid, handle, record from players where device != '' and device != ? order by id desc limit 1", c_friend);
  Balances balances;
  if (rows.empty()) return balances;
  balances.cid = rows[0].Text("cid");
  balances.handle = rows[0].Text("handle");
  const Json player = Json::Parse(rows[0].Text("record"));
  const Json& info = player["Info"];
  const Json& money = info["ResourceAmount"]["m_resources"];
  balances.tp = Number(money["TP"]);
  balances.gold = Number(money["GOLD"]);
  balances.dust = Number(money["DUST"]);
  balances.crystals = static_cast<int64_t>(info["CrystalInventory"]["m_crystals"].Items().size());
  balances.stored = static_cast<int64_t>(info["m_purchaseStorage"]["m_storedItems"].Items().size());
  ReadTokens(player, balances);

  const auto count = [&](Sql a_question, const std::string& a_about) {
    return database.Query(a_question, a_about)[0].Integer("n");
  };
  for (const DatabaseRow& row : database.Query(
           "select message from mail where handle = ? and id not in (select id from deleted_mail)", balances.handle)) {
    if (row.Text("message").find(c_mail) != std::string::npos) ++balances.mails;
  }
  balances.gifts = count("select count(*) as n from social_gifts where whom = ? and is_collected = 0", balances.handle);
  balances.goods = count("select count(*) as n from answers where call = ?", "goods");
  balances.sales = count("select count(*) as n from notes where kind = ?", "sale " + balances.cid);
  for (const DatabaseRow& row : database.Query("select record from gifts")) {
    balances.given += Number(Json::Parse(row.Text("record"))["m_amountReceived"]);
  }
  return balances;
}

Balances Balances::operator-(const Balances& a_before) const {
  Balances difference;
  for (const auto& [name, number] : c_numbers) difference.*number = this->*number - a_before.*number;
  return difference;
}

std::string Balances::ToText() const {
  std::string text;
  for (const auto& [name, number] : c_numbers) {
    if (this->*number != 0) text += fmt::format("{}{} {}", text.empty() ? "" : ", ", name, this->*number);
  }
  return text.empty() ? "nothing" : text;
}

}  // namespace qorv
