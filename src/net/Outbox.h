// Calls to the game server that outlive the program: what the player has won while nobody answered. Each lies on the
// device until there is an answer. Those that got none go out before the player's data are loaded the next time, which
// then have all that they bring. They keep their ids: the server carries none out twice.
#pragma once

#include <functional>
#include <string>

#include "foundation/events/Event.h"
#include "foundation/json/Json.h"
#include "net/VTSRequest.h"

namespace qorv {

class Outbox {
 public:
  // The program may end now: whoever holds changes back until the player is done sends them as they are.
  static Event<> OnMayEnd;

  // Made by the player whose town is shown. On a disk that takes nothing it lasts as long as the program.
  static void Keep(const Ref<VTSRequest>& a_request);
  static bool Forget(const std::string& a_id);  // false when it was not there

  // That nobody in this run of the program sends any more.
  static bool HasLeft(const std::string& a_player);
  // One after the other, until one gets no answer.
  using OnAnswer = std::function<void(const Json& a_form, const Ref<VTSRequest::Response>& a_response)>;
  static Routine SendLeftCR(std::string a_player, OnAnswer a_onAnswer);
};

}  // namespace qorv
