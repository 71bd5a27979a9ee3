/*
 * Reads the player's possessions straight from the server's database into one Books value. Read
 * takes the balances from the player's JSON record and counts rows of the other tables for the
 * rest. Two readings can then be subtracted and printed; both steps walk the same table of member
 * pointers, so a number absent from that table is neither compared nor shown.
 */
#include "Books.h"

#include <fmt/format.h>

#include <utility>

#include "foundation/files/Folders.h"
#include "foundation/json/Json.h"

namespace qorv {

namespace {

// The order here is the order in ToText. The texts cid, handle and units are not numbers, so a
// difference leaves them empty.
constexpr std::pair<const char*, int64_t Books::*> c_numbers[] = {
    {"tp", &Books::tp},       {"gold", &Books::gold},         {"dust", &Books::dust},     {"tokens", &Books::tokens},
    {"given", &Books::given}, {"crystals", &Books::crystals}, {"stored", &Books::stored}, {"mails", &Books::mails},
    {"gifts", &Books::gifts}, {"goods", &Books::goods},       {"sales", &Books::sales},
};

// A value that is absent or not whole counts as 0.
int64_t Number(const Json& a_json) {
  return a_json.AsWhole().value_or(0);
}

// A unit with TID 7, LVL 3 and TOK 12 adds 12 to tokens and "7:3/12 " to units, so a shift between
// two units shows even when the sum stays equal.
void ReadTokens(const Json& a_player, Books& a_books) {
  for (const char* list : {"AllCitizens", "AllDefenseTowers"}) {
    for (const Json& unit : a_player["Town"][list].Items()) {
      a_books.tokens += Number(unit["TOK"]);
      a_books.units += fmt::format("{}:{}/{} ", Number(unit["TID"]), Number(unit["LVL"]), Number(unit["TOK"]));
    }
  }
}

}  // namespace

Database Books::Open() {
  return Database(Folders::Application() + "/files/server/server.db");
}

Books Books::Read() {
  Database database = Open();
  // Of several players with a device, the newest other than the mate is taken.
  const auto rows = database.Query(
      "select cid, handle, record from players where device != '' and device != ? order by id desc limit 1", c_mate);
  Books books;
  if (rows.empty()) return books;
  books.cid = rows[0].Text("cid");
  books.handle = rows[0].Text("handle");
  const Json player = Json::Parse(rows[0].Text("record"));
  const Json& info = player["Info"];
  const Json& money = info["ResourceAmount"]["m_resources"];
  books.tp = Number(money["TP"]);
  books.gold = Number(money["GOLD"]);
  books.dust = Number(money["DUST"]);
  books.crystals = static_cast<int64_t>(info["CrystalInventory"]["m_crystals"].Items().size());
  books.stored = static_cast<int64_t>(info["m_purchaseStorage"]["m_storedItems"].Items().size());
  ReadTokens(player, books);

  // The question must name its column n and take one argument. count(*) yields a row even for an
  // empty table, so index 0 exists.
  const auto count = [&](Sql a_question, const std::string& a_about) {
    return database.Query(a_question, a_about)[0].Whole("n");
  };
  for (const DatabaseRow& row : database.Query(
           "select message from mail where handle = ? and id not in (select id from deleted_mail)", books.handle)) {
    if (row.Text("message").find(c_mail) != std::string::npos) ++books.mails;
  }
  books.gifts = count("select count(*) as n from social_gifts where whom = ? and is_collected = 0", books.handle);
  books.goods = count("select count(*) as n from answers where call = ?", "goods");
  books.sales = count("select count(*) as n from notes where kind = ?", "sale " + books.cid);
  // Sums the whole table, whoever gave or received.
  for (const DatabaseRow& row : database.Query("select record from gifts")) {
    books.given += Number(Json::Parse(row.Text("record"))["m_amountReceived"]);
  }
  return books;
}

Books Books::operator-(const Books& a_before) const {
  Books difference;
  for (const auto& [name, number] : c_numbers) difference.*number = this->*number - a_before.*number;
  return difference;
}

// Gold -20 and tokens 1 become "gold -20, tokens 1"; zeros are skipped.
std::string Books::ToText() const {
  std::string text;
  for (const auto& [name, number] : c_numbers) {
    if (this->*number != 0) text += fmt::format("{}{} {}", text.empty() ? "" : ", ", name, this->*number);
  }
  return text.empty() ? "nothing" : text;
}

}  // namespace qorv
