#include "server/battle/PlayerRecord.h"

#include "foundation/files/Files.h"
#include "serialization/json/QSJsonReader.h"
#include "server/battle/TownDefinition.h"
#include "simulation/player/PlayerData.h"

namespace qorv {

std::string ReadPlayerRecord(const std::string& a_content, const std::string& a_name) {
  Json reply = Json::Parse(Files::Read(a_content + "/players/" + a_name + ".json"));
  Json* player = reply.Find("Obj");
  Json* town = player ? player->Find("Town") : nullptr;
  if (!town) return reply.ToText();
  const Json drawn = *town;
  const Json& definition = drawn.IsObject() ? drawn["picture"] : drawn;
  if (!definition.IsText()) return reply.ToText();
  *town = TownDefinition::Load(a_content, *definition.AsText()).PlayerTown();
  for (const JsonMember& member : drawn.Members()) {
    if (member.name != "picture") town->Set(member.name, member.value);
  }
  return reply.ToText();
}

Ref<PlayerData> ReadPlayer(const std::string& a_content, const std::string& a_name) {
  Ref<PlayerData> player;
  QSJsonReader reader(ReadPlayerRecord(a_content, a_name));
  reader.ProcessObject([&](QSJsonReader& a_reader, const std::string& a_member) {
    if (a_member == "Obj") player = New<PlayerData>(a_reader);
  });
  return player;
}

}  // namespace qorv
