#include "server/Offers.h"

#include <algorithm>

#include "foundation/files/Files.h"
#include "foundation/text/Numbers.h"

namespace qorv {

Offers::Offers(GameServer& a_server, const Player& a_player)
    : m_server(a_server),
      m_player(a_player),
      m_state("offer " + a_player.cid),
      m_content(Json::Parse(Files::Read(a_server.Settings().content + "/server/Offers.json"))) {}

static std::string NameOf(const Json& a_group) {
  return a_group["group"].AsText().value_or("");
}
static std::string RelationOf(const Json& a_group) {
  return "offer-" + NameOf(a_group);
}

int64_t Offers::EndOf(const std::string& a_group) const {
  return m_server.LoadValue(m_state, a_group).AsInt64().value_or(0);
}

bool Offers::Start(const std::string& a_group, double a_hours) {
  const auto groups = m_content["offers"].Items();
  if (std::ranges::find(groups, a_group, &NameOf) == groups.end()) return false;
  const auto end = static_cast<int64_t>(m_server.Milliseconds() + TimeSpan::FromHours(a_hours).TotalMilliseconds());
  m_server.StoreValue(m_state, a_group, end);
  return true;
}

std::vector<std::string> Offers::Trigger(const std::string& a_event) {
  std::vector<std::string> started;
  const auto groups = m_content["offers"].Items();
  const auto start = [&](const Json& a_group) {
    Start(NameOf(a_group), a_group["hours"].AsNumber().value_or(0));
    started.push_back(RelationOf(a_group));
  };
  for (const Json& group : groups) {
    if (group["trigger"].AsText() == a_event && EndOf(NameOf(group)) == 0) start(group);
  }
  // After some time in the game, the player always has an offer.
  const auto now = static_cast<int64_t>(m_server.Milliseconds());
  if (std::ranges::any_of(groups, [&](const Json& a_group) { return EndOf(NameOf(a_group)) > now; })) return started;
  const int32_t level = m_player.record["Town"]["m_XP"]["m_level"].AsInt().value_or(1);
  for (const Json& group : groups) {
    const std::optional<int32_t> from = group["fillsFromLevel"].AsInt();
    if (from && level >= *from) start(group);
  }
  return started;
}

void Offers::AddTo(Json& a_catalog) {
  Json& featured = Player::Member(Player::Items(Player::Member(a_catalog, "categories"))[0], "skus");
  for (const Json& group : m_content["offers"].Items()) {
    if (EndOf(NameOf(group)) <= static_cast<int64_t>(m_server.Milliseconds())) continue;
    for (const Json& item : group["items"].Items()) {
      Player::Member(a_catalog, "bundles").Add(MakeCatalogItem(group, item));
      featured.Add(item["sku"]);
    }
  }
}

Json Offers::Find(const std::string& a_sku) const {
  for (const Json& group : m_content["offers"].Items()) {
    for (const Json& item : group["items"].Items()) {
      if (item["sku"].AsText() == a_sku && EndOf(NameOf(group)) != 0) return MakeCatalogItem(group, item);
    }
  }
  return {};
}

Json Offers::MakeCatalogItem(const Json& a_group, const Json& a_item) const {
  Json result = a_item;
  const auto& siblings = a_group["items"].Items();
  for (size_t i = 0; i < siblings.size(); ++i) {
    if (siblings[i]["sku"].AsText() == a_item["sku"].AsText()) result.Set("position", static_cast<int32_t>(i) + 1);
  }
  result.Set("banner", "");
  result.Set("cost", a_item["sale"]);
  if (!a_item.Find("currencyType")) {
    const std::string currency = a_item["currency"].AsText().value_or("");
    result.Set("currencyType", currency == "real" ? "USD" : currency == "basic" ? "QV-QS-BASIC-1" : "QV-QS-PREMIUM-1");
  }
  result.Set("type", "consumable");
  result.Set("expireTime", std::to_string(EndOf(NameOf(a_group))));
  result.Set("offer", true);
  result.Set("publicRelId", RelationOf(a_group));
  result.Set("purchasable", 1);
  return result;
}

}  // namespace qorv
