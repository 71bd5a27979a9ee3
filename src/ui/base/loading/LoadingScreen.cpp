#include "ui/base/loading/LoadingScreen.h"

#include "engine/animation/Animator.h"
#include "foundation/math/Chance.h"
#include "platform/instances/ApplicationSettings.h"
#include "platform/tasks/Runnable.h"
#include "ui/base/UIManager.h"
#include "ui/base/UISettings.h"

namespace qorv {

Event<> LoadingScreen::OnOpening;
std::function<void()> LoadingScreen::OnHideLoadingScreen;
std::map<int32_t, std::vector<int32_t>> LoadingScreen::sm_loadingTIDs;
Ref<UIPrefab> LoadingScreen::sm_instance;

void LoadingScreen::Initialize() {
  if (!sm_loadingTIDs.empty()) return;
  ApplicationSettings* registry = ApplicationSettings::Instance();
  const auto* settings =
      registry ? dynamic_cast<UISettings*>(registry->GetSettingInstance(UISettings::Prefix())) : nullptr;
  if (settings && !settings->LoadingScreenTIDs().empty()) sm_loadingTIDs[0] = settings->LoadingScreenTIDs();
}

void LoadingScreen::Add(int32_t a_priority, int32_t a_tid) {
  if (a_tid == 0) return;
  Initialize();
  sm_loadingTIDs[a_priority].push_back(a_tid);
}

void LoadingScreen::Remove(int32_t a_priority, int32_t a_tid) {
  const auto found = sm_loadingTIDs.find(a_priority);
  if (a_tid == 0 || found == sm_loadingTIDs.end()) return;
  const auto entry = std::ranges::find(found->second, a_tid);
  if (entry != found->second.end()) found->second.erase(entry);
  if (found->second.empty()) sm_loadingTIDs.erase(found);
}

void LoadingScreen::Show(std::function<void()> a_onHide) {
  if (sm_instance || !UIManager::Instance()) return;
  Initialize();
  if (sm_loadingTIDs.empty()) return;
  const std::vector<int32_t>& tids = sm_loadingTIDs.rbegin()->second;
  Show(tids[static_cast<size_t>(Chance::Integer(0, static_cast<int>(tids.size())))], std::move(a_onHide));
}

void LoadingScreen::Show(int32_t a_tid, std::function<void()> a_onHide) {
  UIManager* manager = UIManager::Instance();
  if (sm_instance || !manager) return;
  sm_instance = manager->OpenUI(a_tid);
  if (!sm_instance) return;
  OnHideLoadingScreen = std::move(a_onHide);
  sm_instance->OnKill.Add(nullptr, [] { sm_instance = nullptr; });
  const Ref<Animator>& animator = sm_instance->GetAnimator();
  if (animator) animator->Advance(0);  // applies the first pose, which covers the display, in this frame
  OnOpening.Raise();
}

void LoadingScreen::Hide() {
  if (!sm_instance) return;
  const Ref<UIPrefab> screen = sm_instance;
  const std::function<void()> onHide = std::exchange(OnHideLoadingScreen, nullptr);
  if (onHide) onHide();
  if (screen) screen->CloseSelf();
}

bool LoadingScreen::IsShown() {
  return sm_instance && sm_instance->State() == UIState::Open;
}
bool LoadingScreen::IsHidden() {
  return !sm_instance || sm_instance->State() == UIState::Closed;
}

Routine LoadingScreen::WaitUntilShownCR() {
  if (IsShown()) co_return;
  co_await NextFrame();
  co_await While([] { return sm_instance && !IsShown(); });
}

static Routine DelayWhileLoadingCR(std::function<void()> a_onFinished) {
  if (!LoadingScreen::IsHidden()) {
    co_await While([] { return !LoadingScreen::IsHidden(); });
    co_await NextFrame();
  }
  if (a_onFinished) a_onFinished();
}
void LoadingScreen::DelayWhileLoading(std::function<void()> a_onFinished) {
  Runnable::Run(DelayWhileLoadingCR(std::move(a_onFinished)), "DelayWhileLoading");
}

void LoadingScreen::Cache() {
  UIManager* manager = UIManager::Instance();
  if (!manager) return;
  Initialize();
  for (const auto& [priority, tids] : sm_loadingTIDs) {
    for (const int32_t tid : tids) manager->CacheUI(tid, 1, 0);
  }
}

}  // namespace qorv
