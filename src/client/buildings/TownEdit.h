// Ends or interrupts the player's edit of the town. An edit begins when the town editor opens, which copies the layout
// (TownInstance::TakeTownSnapshot), and goes on during a test of the defence, for which the editor closes. The player
// may hold a building, a row of walls, or a line of walls that he is drawing:
//
//                           | Held, and fits | Held, does not fit | Layout on the server | After picking up everything
//   Done                    | placed         | editor stays open  | updated              | updated
//   pause                   | placed         | stays held         | updated              | unchanged
//   quit, reload            | placed         | returned           | updated              | unchanged
//   test of the defence     | test refused   | test refused       | unchanged            | unchanged
//   pause, reload in a test | -              | -                  | updated              | unchanged
//   other device or account | town replaced  | town replaced      | unchanged            | unchanged
//
// "Returned" means to the old place, or to the cards if the building is new. "Everything" means all towers or all other
// buildings, until as many have been placed again: without them, the town would have no defence. The same applies after
// removing the last tower or replacing it in the arsenal, until the town has a tower again.
#pragma once

#include <functional>

namespace qorv {

class TownEdit {
 public:
  // Places what the player holds. If it does not fit, it stays held, and the function returns false.
  static bool PlaceHeld();

  // The following functions do nothing if the player does not edit the town. Callbacks are called when the server has
  // processed the layout, and not at all if it is not sent.

  // Places what fits, and sends the layout without new buildings that are still held. The player can go on editing.
  static void Store(std::function<void()> a_onStored = nullptr);
  static void Finish(std::function<void()> a_onStored = nullptr);  // stores the layout and ends the edit
  // Ends the edit without sending the layout. Restores the layout from before the edit if the town has no defence.
  static void Discard();
};

}  // namespace qorv
