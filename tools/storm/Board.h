// Shared memory between the client's process and the storm. It survives the client, which can be killed at any time.
#pragma once

#include <atomic>
#include <string>

namespace qorv {

struct Board {
  enum Phase {
    Starting,
    Settled,  // the client has completed everything left over from its last run
    Go,       // set by the storm: the client prepares its action
    Ready,    // everything except the action itself is done
    Acting,   // set by the storm: the client runs its action
    Over,     // the action is not possible
  };
  std::atomic<int> phase = Starting;
  std::atomic<int> sold = 0;     // purchases completed by the device's store for real money
  std::atomic<int> pressed = 0;  // purchases or donations that the client has requested
  std::atomic<int> told = 0;     // purchases or donations that the client has reported as complete
  std::atomic<bool> hasLeft = false;
  std::atomic<bool> savesAlways = false;  // saves all the time, as if the player constantly changed settings
  char faults[2000] = "";

  void AddFault(const std::string& a_text);

  static Board& Shared();
  static void Clear();  // resets the board for the next client
};

}  // namespace qorv
