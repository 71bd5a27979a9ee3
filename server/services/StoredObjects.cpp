// Objects that clients store on the server.
#include "server/GameServer.h"

namespace qorv {
namespace {

Json LoadObjects(ServerCall& a_call) {
  Json objects = Json::Array();
  const std::string object = a_call.Text("objectId");
  for (const DatabaseRow& row :
       a_call.server.State().Query("select record from objects where cid = ? and context = ? order by id",
                                   a_call.Text("cid"), a_call.Text("contextId"))) {
    const Json record = Json::Parse(row.Text("record"));
    if (object.empty() || record["objectId"].AsText() == object) objects.Add(record);
  }
  return Json::Object({{"result", objects}});
}

Json SaveObjects(ServerCall& a_call) {
  Json responses = Json::Array();
  const std::string now = std::to_string(static_cast<int64_t>(a_call.server.Milliseconds()));
  const Json data = a_call.ReadJson("data");
  for (Json record : data["objects"].Items()) {
    const std::string context = record["contextId"].AsText().value_or("");
    const std::string id = record["objectId"].AsText().value_or("");
    record.Set("updateTime", now);
    a_call.server.State().Execute("insert or replace into objects values (?, ?, ?, ?)", a_call.Text("cid"), context, id,
                                  record.ToText());
    responses.Add(Json::Object({{"contextId", context}, {"objectId", id}, {"updateTime", now}}));
  }
  return Json::Object({{"result", responses}});
}

Json DeleteObjects(ServerCall& a_call) {
  const std::string object = a_call.Text("objectId");
  a_call.server.State().Execute("delete from objects where cid = ? and context = ? and (? = '' or id = ?)",
                                a_call.Text("cid"), a_call.Text("contextId"), object, object);
  return Json::Object();
}

}  // namespace

void AddStoredObjectCalls(GameServer::Calls& a_platform) {
  a_platform["PersistService/bulkSave"] = &SaveObjects;
  a_platform["PersistService/delete"] = &DeleteObjects;
  a_platform["PersistService/load"] = &LoadObjects;
}

}  // namespace qorv
