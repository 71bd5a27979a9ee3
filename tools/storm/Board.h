// What the client's process and the storm know of each other. It outlives the client, who may be killed at any moment.
#pragma once

#include <atomic>
#include <string>

namespace qorv {

struct Board {
  enum Phase {
    Starting,
    Settled,  // what the last life left is cleared up
    Go,       // said by the storm: he prepares his deed
    Ready,    // nothing but the deed is left
    Acting,   // said by the storm
    Over,     // it could not be done
  };
  std::atomic<int> phase = Starting;
  std::atomic<int> sold = 0;     // by the device's store, for money
  std::atomic<int> pressed = 0;  // things that were asked for
  std::atomic<int> told = 0;     // things that the client called done
  std::atomic<bool> hasLeft = false;
  std::atomic<bool> savesAlways = false;  // as if he changed settings all the time
  char faults[2000] = "";

  void AddFault(const std::string& a_text);

  static Board& Shared();
  static void Clear();  // for another life
};

}  // namespace qorv
