#include "net/Outbox.h"

#include <algorithm>
#include <vector>

#include "foundation/files/Files.h"
#include "foundation/json/Json.h"
#include "foundation/logging/Guarded.h"
#include "platform/device/OS.h"
#include "simulation/ports/LoginPort.h"

namespace qorv {
namespace {

struct Letter {
  std::string id;
  std::string player;
  std::string call;
  Json form;
  int32_t starts = 0;       // program starts at which the server answered other requests, but not this one
  Ref<VTSRequest> request;  // null if the request was sent by an earlier run of the program
  bool isAskedAgain = false;

  bool IsLeftOf(const std::string& a_player) const { return player == a_player && (!request || request->IsDone()); }
};
using Letters = std::vector<Letter>;

std::string Path() {
  return OS::GetStableFilesDirectory() + "/Outbox.json";
}
// The copy is read if the file is missing or damaged, so that no unconfirmed fight is lost.
std::string PathOfCopy() {
  return Path() + ".copy";
}

void Write(const Letters& a_letters) {
  Guarded(nullptr, "saving the unconfirmed fights", [&] {
    Json stored = Json::Array();
    for (const Letter& letter : a_letters) {
      stored.Add(Json::Object({{"id", letter.id},
                               {"player", letter.player},
                               {"call", letter.call},
                               {"form", letter.form},
                               {"starts", letter.starts}}));
    }
    const std::string text = stored.ToText();
    Files::Replace(Path(), text);
    Files::Replace(PathOfCopy(), text);
  });
}

Letters Read() {
  for (const std::string& path : {Path(), PathOfCopy()}) {
    if (!Files::Exists(path)) continue;
    Letters letters;
    const auto read = [&] {
      const Json stored = Json::Parse(Files::Read(path));
      for (const Json& letter : stored.Items()) {
        const auto text = [&letter](const char* a_name) { return letter[a_name].AsText().value_or(""); };
        letters.push_back(
            {text("id"), text("player"), text("call"), letter["form"], letter["starts"].AsInt().value_or(0), nullptr});
      }
    };
    if (Guarded(nullptr, "reading the unconfirmed fights", read)) return letters;
  }
  return {};
}

Letters& All() {
  static auto& s_letters = *new Letters(Read());
  return s_letters;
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
  return std::ranges::count(All(), a_id, &Letter::id) > 0;
}

void Outbox::Forget(const std::string& a_id) {
  if (std::erase_if(All(), [&](const Letter& a_letter) { return a_letter.id == a_id; }) > 0) Write(All());
}

bool Outbox::HasLeft(const std::string& a_player) {
  return std::ranges::any_of(All(), [&](const Letter& a_letter) { return a_letter.IsLeftOf(a_player); });
}

Routine Outbox::SendLeftCR(std::string a_player, OnAnswer a_onAnswer) {
  Letters left;
  for (Letter& letter : All()) {
    if (!letter.IsLeftOf(a_player)) continue;
    letter.isAskedAgain = true;
    left.push_back(letter);
  }
  for (const Letter& letter : left) {
    QVServiceClient::Form form;
    for (const JsonMember& field : letter.form.Members()) {
      form.emplace_back(field.name, Value(field.value.AsText().value_or("")));
    }
    const Ref<QVServiceClient::ServiceRequest> call = QVServiceClient::Request(letter.call, std::move(form));
    if (call) co_await call;
    if (!call || !call->Response || !Has(letter.id)) continue;  // no response, or already handled elsewhere
    Forget(letter.id);
    Guarded(nullptr, "the callback for a late response", [&] { a_onAnswer(call->Response); });
  }
}

void Outbox::CountStart() {
  constexpr int32_t c_mostStarts = 5;
  if (All().empty()) return;
  for (Letter& letter : All()) letter.starts += letter.isAskedAgain ? 1 : 0;
  std::erase_if(All(), [](const Letter& a_letter) { return a_letter.starts >= c_mostStarts; });
  Write(All());
}

}  // namespace qorv
