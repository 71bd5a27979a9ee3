// A player as the server keeps him: his account, and the record that the client loads. The record is the JSON that goes
// to the client; what changes it stands here and in ServerActions.cpp.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

#include "foundation/json/Json.h"

namespace qorv {

class Player {
 public:
  std::string cid;     // contact id
  std::string handle;  // the id by which others know the player
  std::string device;  // empty: he lives on the server alone
  std::string name;
  bool isNew = true;  // has not loaded his record yet
  int32_t nextBatch = 0;
  Json record;

  // Members of the record by their names: At("Info", "ResourceAmount", "m_resources"). Made when they are missing.
  template <class... Names>
  Json& At(const Names&... a_names) {
    Json* at = &record;
    ((at = &Member(*at, a_names)), ...);
    return *at;
  }
  static Json& Member(Json& a_object, std::string_view a_name);

  bool IsPlayed() const { return !device.empty(); }

  // "GOLD", "TP", "DUST".
  int64_t Balance(std::string_view a_resource);
  void Add(std::string_view a_resource, int64_t a_amount);

  // The entry of a list whose "TID" it is; none when there is none.
  static Json* Find(Json& a_list, int32_t a_templateID);
  static Json& Item(Json& a_list, size_t a_index);
  Json* Citizen(int32_t a_templateID) { return Find(At("Town", "AllCitizens"), a_templateID); }
  Json* Tower(int32_t a_templateID) { return Find(At("Town", "AllDefenseTowers"), a_templateID); }

  int32_t Level() { return At("Town", "m_XP")["m_level"].AsInt().value_or(1); }
  int32_t Band() { return At("PvP")["m_currentBandID"].AsInt().value_or(0); }
  int32_t Rating();    // that of duels, within his rank
  int32_t Trophies();  // as players see it: each rank adds to it
  // By rank, and within one by rating.
  std::pair<int32_t, int32_t> AwayFrom(Player& a_other);
  Json& GuildData() { return At("m_clientGuildData"); }  // what the player knows of his guild
  // Of what was bought and waits in the mailbox. Null when it is not there.
  Json TakeStoredItem(int32_t a_id);

  double lastCall = 0;     // when he asked for something, since the server runs
  bool isChanged = false;  // perhaps, since it was stored
  std::string stored;      // as it was then
};

}  // namespace qorv
