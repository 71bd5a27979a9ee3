// Fights that the server has not heard of. The record of each lies on the device until there is an answer; one that got
// none leaves once more before the player's data are loaded the next time, which then have all that it brings. It keeps
// its id: the server carries none out twice. One that alone gets no answer at several starts is let go.
#pragma once

#include <functional>
#include <string>

#include "net/VTSRequest.h"

namespace qorv {

class Outbox {
 public:
  // Made by the player whose town is shown. On a disk that takes nothing it lasts as long as the program.
  static void Keep(const Ref<VTSRequest>& a_request);
  static bool Has(const std::string& a_id);
  static void Forget(const std::string& a_id);

  // That nobody in this run of the program sends any more.
  static bool HasLeft(const std::string& a_player);
  using OnAnswer = std::function<void(const Ref<VTSRequest::Response>& a_response)>;
  static Routine SendLeftCR(std::string a_player, OnAnswer a_onAnswer);
  // Of the program: the server has given the player's data. As long as it does not, it is away for all of them.
  static void CountStart();
};

}  // namespace qorv
