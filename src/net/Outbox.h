// Stores the requests that report fights on the device until the server has answered them. Unanswered requests are sent
// again before the player's data is loaded the next time, so that the data includes their results. They keep their
// request id, so the server processes each fight only once. A request is discarded if it gets no response at five
// program starts at which the server answers other requests.
#pragma once

#include <functional>
#include <string>

#include "net/VTSRequest.h"

namespace qorv {

class Outbox {
 public:
  // The fight belongs to the player whose town is shown. If the file cannot be written, the request is kept only in
  // memory.
  static void Keep(const Ref<VTSRequest>& a_request);
  static bool Has(const std::string& a_id);
  static void Forget(const std::string& a_id);

  // Returns true if the player has unanswered requests that this run of the program is not sending at the moment.
  static bool HasUnanswered(const std::string& a_player);
  using OnAnswer = std::function<void(const Ref<VTSRequest::Response>& a_response)>;
  static Routine ResendCR(std::string a_player, OnAnswer a_onAnswer);
  // Call at each program start, after the server has sent the player's data. Starts without a reachable server must not
  // count.
  static void CountStart();
};

}  // namespace qorv
