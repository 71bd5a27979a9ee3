// Shared memory between the client's process and the test. It survives the client, which can be killed at any time.
#pragma once

#include <atomic>
#include <string>

namespace qorv {

struct SharedState {
  enum Phase {
    Starting,
    Settled,     // the client has completed everything left over from its last run
    Preparing,   // set by the test: the client prepares its action
    Ready,       // everything except the action itself is done
    Acting,      // set by the test: the client runs its action
    Impossible,  // the action is not possible
  };
  std::atomic<int> phase = Starting;
  std::atomic<int> sold = 0;       // purchases completed by the device's store for real money
  std::atomic<int> requested = 0;  // purchases or donations that the client has requested
  std::atomic<int> confirmed = 0;  // purchases or donations that the client has reported as complete
  std::atomic<bool> hasQuit = false;
  std::atomic<bool> savesAlways = false;  // saves all the time, as if the player constantly changed settings
  char faults[2000] = "";

  void AddFault(const std::string& a_text);

  static SharedState& Shared();
  static void Clear();  // resets the state for the next client
};

}  // namespace qorv
