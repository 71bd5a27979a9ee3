// The one picture over everything while a town, a map or a battle is made ready behind it. Whoever changes the view
// shows it first, waits until it covers all, and hides it when the new view stands:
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
  // Runs once when it is hidden, before it begins to close.
  static std::function<void()> OnHideLoadingScreen;

  // One of those with the highest priority. Nothing happens while one is there, also one that is closing.
  static void Show(std::function<void()> a_onHide = nullptr);
  static void Show(int32_t a_tid, std::function<void()> a_onHide = nullptr);
  static void Hide();

  // Neither holds while it opens or closes.
  static bool IsShown();
  static bool IsHidden();

  // Ends when one covers everything, or when there is none in the next frame or later.
  static Routine WaitUntilShownCR();
  static void DelayWhileLoading(std::function<void()> a_onFinished);

  // The screens to choose from; at first those of the settings, with priority 0.
  static void Initialize();
  static void Add(int32_t a_priority, int32_t a_tid);
  static void Remove(int32_t a_priority, int32_t a_tid);
  // Makes all of them ahead of time.
  static void Cache();

 private:
  static std::map<int32_t, std::vector<int32_t>> sm_loadingTIDs;
  static Ref<UIPrefab> sm_instance;
};

}  // namespace qorv
