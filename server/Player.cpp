#include "server/Player.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "simulation/world/PvPData.h"

namespace qorv {

Json& Player::Member(Json& a_object, std::string_view a_name) {
  if (!a_object.Find(a_name)) a_object.Set(a_name, Json());
  return *a_object.Find(a_name);
}

std::span<Json> Player::Items(Json& a_list) {
  const std::span<const Json> items = a_list.Items();
  return {const_cast<Json*>(items.data()), items.size()};  // the list itself is not const
}

const Json* Player::Find(const Json& a_list, int32_t a_templateID) {
  for (const Json& item : a_list.Items()) {
    if (item["TID"].AsInt() == a_templateID) return &item;
  }
  return nullptr;
}
Json* Player::Find(Json& a_list, int32_t a_templateID) {
  return const_cast<Json*>(Find(std::as_const(a_list), a_templateID));
}

bool Player::HasFinishedIntroduction() const {
  constexpr int32_t c_lastLesson = 1000;
  return std::ranges::any_of(record["Challenges"]["m_completedTutorials"].Items(),
                             [&](const Json& a_id) { return a_id.AsInt() == c_lastLesson; });
}

int32_t Player::Rating() const {
  return record["PvP"]["Shared"]["ELO"].AsInt().value_or(PvPData_Shared::c_startingELO);
}

int32_t Player::Trophies() const {
  return PvPData::GetDisplayELO(Rating(), Band());
}

std::pair<int32_t, int32_t> Player::DistanceTo(const Player& a_other) const {
  return {std::abs(Band() - a_other.Band()), std::abs(Rating() - a_other.Rating())};
}

int64_t Player::Balance(std::string_view a_resource) const {
  return record["Info"]["ResourceAmount"]["m_resources"][a_resource].AsInt64().value_or(0);
}

void Player::Add(std::string_view a_resource, int64_t a_amount) {
  At("Info", "ResourceAmount", "m_resources").Set(a_resource, Balance(a_resource) + a_amount);
}

Json Player::TakeStoredItem(int32_t a_id) {
  Json& stored = At("Info", "m_purchaseStorage", "m_storedItems");
  Json taken;
  Json rest = Json::Array();
  for (const Json& item : stored.Items()) {
    item["m_itemID"].AsInt() == a_id ? taken = item : rest.Add(item);
  }
  stored = std::move(rest);
  return taken;
}

}  // namespace qorv
