// A player on the server: his account and his record, which is the JSON that the client loads. Services change the
// record directly or with PlayerGame.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "foundation/json/Json.h"

namespace qorv {

// Return a member of a record or message, or 0 or an empty text if it is missing.
inline int32_t Number(const Json& a_record, std::string_view a_name) {
  return a_record[a_name].AsInt().value_or(0);
}
inline std::string TextIn(const Json& a_record, std::string_view a_name) {
  return a_record[a_name].AsText().value_or("");
}

class Player {
 public:
  std::string cid;     // contact id
  std::string handle;  // public player id
  std::string device;  // empty for simulated players
  std::string name;
  bool isNew = true;  // the record was never loaded
  int32_t nextBatch = 0;
  Json record;

  // Returns a member of the record for writing, such as At("Info", "ResourceAmount", "m_resources"). Creates missing
  // members, which invalidates references to their siblings. To read, use record["Info"]["ResourceAmount"].
  template <class... Names>
  Json& At(const Names&... a_names) {
    Json* at = &record;
    ((at = &Member(*at, a_names)), ...);
    return *at;
  }
  static Json& Member(Json& a_object, std::string_view a_name);

  bool IsHuman() const { return !device.empty(); }

  // a_resource is a name such as "GOLD", "TP" or "DUST".
  int64_t Balance(std::string_view a_resource) const;
  void Add(std::string_view a_resource, int64_t a_amount);

  // Returns the entry of the list with this "TID", or null.
  static const Json* Find(const Json& a_list, int32_t a_templateID);
  static Json* Find(Json& a_list, int32_t a_templateID);
  static std::span<Json> Items(Json& a_list);  // for writing
  const Json* Citizen(int32_t a_templateID) const { return Find(record["Town"]["AllCitizens"], a_templateID); }
  const Json* Tower(int32_t a_templateID) const { return Find(record["Town"]["AllDefenseTowers"], a_templateID); }

  int32_t Level() const { return record["Town"]["m_XP"]["m_level"].AsInt().value_or(1); }
  int32_t Band() const { return record["PvP"]["m_currentBandID"].AsInt().value_or(0); }
  bool HasFinishedIntroduction() const;
  int32_t Rating() const;    // of duels, within his rank
  int32_t Trophies() const;  // as shown to players: each rank adds to the rating
  // Returns the distance to another player: the difference in rank, then in rating.
  std::pair<int32_t, int32_t> DistanceTo(const Player& a_other) const;
  const Json& GuildData() const { return record["m_clientGuildData"]; }  // the guild data of the client
  // Removes and returns a purchased item that is stored in the mailbox. Null if there is none.
  Json TakeStoredItem(int32_t a_id);

  double lastCall = 0;     // time of the last call since the server was started
  bool isChanged = false;  // the record may differ from `stored`
  std::string stored;      // the record as it was last saved
};

}  // namespace qorv
