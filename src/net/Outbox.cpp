#include "net/Outbox.h"

#include <algorithm>
#include <vector>

#include "engine/storage/FileWithCopy.h"
#include "foundation/files/Files.h"
#include "foundation/json/Json.h"
#include "foundation/logging/Guarded.h"
#include "net/ClientID.h"
#include "platform/device/OS.h"
#include "simulation/ports/LoginPort.h"

namespace qorv {
namespace {

struct Entry {
  std::string id;
  std::string player;
  std::string call;
  Json form;
  int32_t starts = 0;       // program starts at which the server answered other requests, but not this one
  Ref<VTSRequest> request;  // null if the request was sent by an earlier run of the program
  bool isResent = false;

  bool IsUnansweredFor(const std::string& a_player) const {
    return player == a_player && (!request || request->IsDone());
  }
};
using Entries = std::vector<Entry>;

std::string Path() {
  return OS::GetStableFilesDirectory() + "/Outbox.json";
}

void Write(const Entries& a_entries) {
  Guarded(nullptr, "saving the unconfirmed fights", [&] {
    Json stored = Json::Array();
    for (const Entry& entry : a_entries) {
      stored.Add(Json::Object({{"id", entry.id},
                               {"player", entry.player},
                               {"call", entry.call},
                               {"form", entry.form},
                               {"starts", entry.starts}}));
    }
    FileWithCopy::Replace(Path(), stored.ToText());
  });
}

Entries Read() {
  // The copy is also read if the file is missing, so that no unconfirmed fight is lost.
  for (const std::string& path : {Path(), FileWithCopy::PathOfCopy(Path())}) {
    if (!Files::Exists(path)) continue;
    Entries entries;
    const auto read = [&] {
      const Json stored = Json::Parse(Files::Read(path));
      for (const Json& entry : stored.Items()) {
        const auto text = [&entry](const char* a_name) { return entry[a_name].AsText().value_or(""); };
        entries.push_back(
            {text("id"), text("player"), text("call"), entry["form"], entry["starts"].AsInt().value_or(0), nullptr});
      }
    };
    if (Guarded(nullptr, "reading the unconfirmed fights", read)) return entries;
  }
  return {};
}

Entries& All() {
  static auto& s_entries = *new Entries(Read());
  return s_entries;
}

}  // namespace

void Outbox::Keep(const Ref<VTSRequest>& a_request) {
  Json form = Json::Object();
  for (const auto& [name, value] : a_request->Params()) form.Set(name, value.ToText());
  const std::string owner = LoginPort::Get().StoredHandleID();
  All().push_back(
      {a_request->ID(), owner.empty() ? LoginPort::Get().HandleID() : owner, a_request->URL(), form, 0, a_request});
  Write(All());
}

bool Outbox::Has(const std::string& a_id) {
  return std::ranges::count(All(), a_id, &Entry::id) > 0;
}

void Outbox::Forget(const std::string& a_id) {
  if (std::erase_if(All(), [&](const Entry& a_entry) { return a_entry.id == a_id; }) > 0) Write(All());
}

bool Outbox::HasUnanswered(const std::string& a_player) {
  return std::ranges::any_of(All(), [&](const Entry& a_entry) { return a_entry.IsUnansweredFor(a_player); });
}

Routine Outbox::ResendCR(std::string a_player, OnAnswer a_onAnswer) {
  Entries left;
  for (Entry& entry : All()) {
    if (!entry.IsUnansweredFor(a_player)) continue;
    entry.isResent = true;
    left.push_back(entry);
  }
  for (const Entry& entry : left) {
    QVServiceClient::Form form;
    for (const JsonMember& field : entry.form.Members()) {
      // The id of an earlier run would be that of another device.
      form.emplace_back(field.name, Value(field.name == "ClientID" ? ClientID() : field.value.AsText().value_or("")));
    }
    const Ref<QVServiceClient::ServiceRequest> call = QVServiceClient::Request(entry.call, std::move(form));
    if (call) co_await call;
    if (!call || !call->Response || !call->Response->IsProcessed()) continue;
    if (!Has(entry.id)) continue;  // already handled elsewhere
    Forget(entry.id);
    Guarded(nullptr, "the callback for a late response", [&] { a_onAnswer(call->Response); });
  }
}

void Outbox::CountStart() {
  constexpr int32_t c_mostStarts = 5;
  if (All().empty()) return;
  for (Entry& entry : All()) entry.starts += entry.isResent ? 1 : 0;
  std::erase_if(All(), [](const Entry& a_entry) { return a_entry.starts >= c_mostStarts; });
  Write(All());
}

}  // namespace qorv
