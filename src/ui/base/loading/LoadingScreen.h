// The full-screen picture that hides the loading of a town, a map or a battle. Show it, wait until it covers the
// display, change the view, and hide it:
//
//   LoadingScreen::Show([] { ... });
//   co_await Run(LoadingScreen::WaitUntilShownCR());
//   ...
//   LoadingScreen::Hide();
#pragma once

#include <functional>
#include <map>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"

namespace qorv {

class UIPrefab;

class LoadingScreen {
 public:
  // Raised when a loading screen is shown, before its opening animation.
  static Event<> OnOpening;
  // Called once by Hide, before the closing animation begins.
  static std::function<void()> OnHideLoadingScreen;

  // Shows a random one of the screens with the highest priority. Does nothing if a loading screen exists, even if it is
  // closing.
  static void Show(std::function<void()> a_onHide = nullptr);
  static void Show(int32_t a_tid, std::function<void()> a_onHide = nullptr);
  static void Hide();

  // Both return false during the opening and closing animations.
  static bool IsShown();
  static bool IsHidden();

  // Finishes when the loading screen covers the display, or when there is none in the next frame or later.
  static Routine WaitUntilShownCR();
  static void DelayWhileLoading(std::function<void()> a_onFinished);

  // The screens to choose from. Initialize adds those of UISettings with priority 0.
  static void Initialize();
  static void Add(int32_t a_priority, int32_t a_tid);
  static void Remove(int32_t a_priority, int32_t a_tid);
  // Preloads all of them.
  static void Cache();

 private:
  static std::map<int32_t, std::vector<int32_t>> sm_loadingTIDs;
  static Ref<UIPrefab> sm_instance;
};

}  // namespace qorv
