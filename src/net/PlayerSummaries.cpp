#include "net/PlayerSummaries.h"

#include <algorithm>

#include "foundation/time/Clock.h"
#include "net/PersistManager.h"
#include "net/ServerActionManager.h"
#include "serialization/json/SerializerBridge.h"

namespace qorv {

Ref<PlayerSummaryData> PlayerSummaries::Find(const std::string& a_playerID) const {
  const auto found = m_known.find(a_playerID);
  if (found == m_known.end()) return nullptr;
  const TimeSpan age = Clock::Local() - found->second->LoadedTime;
  return age >= TimeSpan() && age.TotalMinutes() < c_expiryMinutes ? found->second : nullptr;
}
void PlayerSummaries::ForgetOld() {
  std::erase_if(m_known, [this](const auto& a_entry) { return !Find(a_entry.first); });
}

struct PlayerSummaries::Request : Object {
  std::vector<std::string> ids;
  std::map<std::string, Ref<PlayerSummaryData>> found;
  std::vector<std::string> unknown;
  size_t remaining = 0;
  std::function<void(List)> callback;

  void Answer() {
    List summaries;
    for (const std::string& id : ids) summaries.push_back(found[id]);
    callback(std::move(summaries));
  }
};

void PlayerSummaries::Get(const std::vector<std::string>& a_playerIDs, std::function<void(List)> a_callback) {
  const auto request = New<Request>();
  request->ids = a_playerIDs;
  request->callback = std::move(a_callback);
  std::vector<std::string> missing;
  for (const std::string& id : a_playerIDs) {
    Ref<PlayerSummaryData>& summary = request->found[id];
    summary = Find(id);
    if (!summary && std::ranges::find(missing, id) == missing.end()) missing.push_back(id);
  }
  request->remaining = missing.size();
  if (missing.empty()) request->Answer();
  for (const std::string& id : missing) {
    const auto onRecords = [this, request, id](const PersistManager::Records& a_records) {
      try {
        if (a_records.size() >= PlayerSummaryData::c_minValidFields) {
          request->found[id] = m_known[id] = New<PlayerSummaryData>(a_records);
        }
      } catch (const std::exception&) {  // requested from the game server instead
      }
      if (!request->found[id]) request->unknown.push_back(id);
      if (--request->remaining == 0) Finish(request);
    };
    PersistManager::Get().Load(PersistManager::SummaryDataID(id, ""), onRecords);
  }
}

void PlayerSummaries::Finish(const Ref<Request>& a_request) {
  if (a_request->unknown.empty()) {
    a_request->Answer();
    return;
  }
  ServerActionManager::SendVTSRequest(
      "PlayerSummary/GetPlayerSummaryInfo", {{"PlayerIDs", Value(SerializerBridge::ToJson(Value(a_request->unknown)))}},
      [this, a_request](const ServerActionManager::Response* a_response) {
        const List summaries = a_response ? a_response->Get<List>() : List();
        for (size_t i = 0; i < std::min(summaries.size(), a_request->unknown.size()); ++i) {
          if (!summaries[i]) continue;
          m_known[a_request->unknown[i]] = a_request->found[a_request->unknown[i]] = summaries[i];
        }
        a_request->Answer();
      },
      {.onFail = [a_request] { a_request->Answer(); }});
}

}  // namespace qorv
