#include "net/Outbox.h"

#include <algorithm>
#include <vector>

#include "foundation/files/Files.h"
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
  Ref<VTSRequest> request;  // none: an earlier run of the program has sent it

  bool IsLeft() const { return !request || request->IsDone(); }
};
using Letters = std::vector<Letter>;

std::string Path() {
  return OS::GetStableFilesDirectory() + "/Outbox.json";
}

Letters Read() {
  Letters letters;
  Guarded(nullptr, "the calls that were left", [&] {
    if (!Files::Exists(Path())) return;
    const Json stored = Json::Parse(Files::Read(Path()));
    for (const Json& letter : stored.Items()) {
      const auto text = [&letter](const char* a_name) { return letter[a_name].AsText().value_or(""); };
      letters.push_back({text("id"), text("player"), text("call"), letter["form"], nullptr});
    }
  });
  return letters;
}

Letters& All() {
  static auto& s_letters = *new Letters(Read());
  return s_letters;
}

void Write() {
  Guarded(nullptr, "the calls that wait for an answer", [] {
    Json stored = Json::Array();
    for (const Letter& letter : All()) {
      stored.Add(
          Json::Object({{"id", letter.id}, {"player", letter.player}, {"call", letter.call}, {"form", letter.form}}));
    }
    Files::Replace(Path(), stored.ToText());
  });
}

Letters::iterator FindLeft(const std::string& a_player) {
  return std::ranges::find_if(All(),
                              [&](const Letter& a_letter) { return a_letter.player == a_player && a_letter.IsLeft(); });
}

}  // namespace

Event<> Outbox::OnMayEnd;

void Outbox::Keep(const Ref<VTSRequest>& a_request) {
  if (std::ranges::count(All(), a_request->ID(), &Letter::id) > 0) return;
  Json form = Json::Object();
  for (const auto& [name, value] : a_request->Params()) form.Set(name, value.ToText());
  const std::string owner = LoginPort::Get().StoredHandleID();
  All().push_back(
      {a_request->ID(), owner.empty() ? LoginPort::Get().HandleID() : owner, a_request->URL(), form, a_request});
  Write();
}

bool Outbox::Forget(const std::string& a_id) {
  const bool isKnown = std::erase_if(All(), [&](const Letter& a_letter) { return a_letter.id == a_id; }) > 0;
  if (isKnown) Write();
  return isKnown;
}

bool Outbox::HasLeft(const std::string& a_player) {
  return FindLeft(a_player) != All().end();
}

Routine Outbox::SendLeftCR(std::string a_player, OnAnswer a_onAnswer) {
  while (HasLeft(a_player)) {
    const Letter letter = *FindLeft(a_player);
    QVServiceClient::Form form;
    for (const JsonMember& field : letter.form.Members()) {
      form.emplace_back(field.name, Value(field.value.AsText().value_or("")));
    }
    const Ref<QVServiceClient::ServiceRequest> call = QVServiceClient::Request(letter.call, std::move(form));
    if (call) co_await call;
    if (!call || !call->Response) co_return;  // the next time
    if (!Forget(letter.id)) continue;         // somebody else has sent it meanwhile
    Guarded(nullptr, "an answer that came late", [&] { a_onAnswer(letter.form, call->Response); });
  }
}

}  // namespace qorv
