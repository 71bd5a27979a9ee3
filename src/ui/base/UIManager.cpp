#include "ui/base/UIManager.h"

#include <algorithm>

#include "assets/AssetFactory.h"
#include "engine/content/TemplateObject.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(UIManager) {
  type.Namespace("Platform.UIManagement");
}

Event<> UIManager::OnPopStackChanged;
Event<SceneObject*> UIManager::OnModalOverlayChanged;
UIManager::InstantiateAssetMethod UIManager::OnInstantiateAsset;
UIManager::InstantiateUIPrefabMethod UIManager::OnInstantiateUIPrefab;
UIManager::AsyncLoadAssetMethod UIManager::OnAsyncLoadAsset;

namespace {

constexpr std::string_view c_untagged = "Untagged";

bool IsTag(const std::string& a_tag) {
  return !a_tag.empty() && a_tag != c_untagged;
}

// A screen that was destroyed in this frame still exists until the end of the frame, but must not be returned.
bool IsThere(const Ref<UIPrefab>& a_ui) {
  return a_ui && !a_ui->WillBeDestroyed() && !a_ui->Owner().WillBeDestroyed();
}
bool IsInUse(const Ref<UIPrefab>& a_ui) {
  return IsThere(a_ui) && a_ui->Running() && a_ui->Owner().Shown();
}

UIPrefab* ScreenOf(const SceneObject* a_object) {
  return a_object ? a_object->Get<UIPrefab>() : nullptr;
}

}  // namespace

void UIManager::OnDestroyed() {
  m_modalOverlay = nullptr;
  for (const auto& [tid, overlay] : m_modalOverlays) Destroy(overlay);
  m_modalOverlays.clear();
  MonoSingleton::OnDestroyed();
}

// --- Instances by template ---

UIManager::Instances* UIManager::Find(int32_t a_tid) {
  const auto found = std::ranges::find(m_instances, a_tid, &Instances::tid);
  return found == m_instances.end() ? nullptr : &*found;
}
const UIManager::Instances* UIManager::Find(int32_t a_tid) const {
  return const_cast<UIManager*>(this)->Find(a_tid);
}
UIManager::Instances& UIManager::FindOrAdd(int32_t a_tid) {
  Instances* found = Find(a_tid);
  return found ? *found : m_instances.emplace_back(a_tid);
}
void UIManager::RemoveInstances(int32_t a_tid) {
  std::erase_if(m_instances, [&](const Instances& a) { return a.tid == a_tid; });
}

UIPrefab* UIManager::NewestOpen(const Instances& a_instances) {
  const auto found = std::find_if(a_instances.screens.rbegin(), a_instances.screens.rend(), IsInUse);
  return found == a_instances.screens.rend() ? nullptr : found->Get();
}

UIPrefab* UIManager::GetUI(int32_t a_tid) const {
  const Instances* instances = Find(a_tid);
  return instances ? NewestOpen(*instances) : nullptr;
}

// --- Opening ---

// Returns the least recently opened instance; for screens that allow multiple instances, one that is not in use. Null
// if there is none.
UIPrefab* UIManager::FindToOpen(int32_t a_tid) {
  Instances* instances = Find(a_tid);
  if (!instances) return nullptr;
  std::erase_if(instances->screens, [](const Ref<UIPrefab>& a_ui) { return !a_ui; });
  const auto isIdle = [](const Ref<UIPrefab>& a_ui) { return IsThere(a_ui) && !a_ui->Owner().Active(); };
  const auto first = std::ranges::find_if(instances->screens, IsThere);
  if (first == instances->screens.end()) return nullptr;
  if (!(*first)->AllowMultiple() || isIdle(*first)) return first->Get();
  const auto idle = std::find_if(first, instances->screens.end(), isIdle);
  return idle == instances->screens.end() ? nullptr : idle->Get();
}

UIPrefab* UIManager::OpenUI(int32_t a_tid, bool a_push) {
  if (a_tid == 0) return nullptr;
  Ref<UIPrefab> screen = FindToOpen(a_tid);
  if (!screen) {
    screen = InstantiateUIPrefab(a_tid);
  } else if (screen->Running()) {
    screen->ApplyOpen();
  }
  if (!screen) return nullptr;
  if (!screen->Owner().Active()) screen->Owner().SetActive(true);

  int32_t displaced = 0;
  if (screen && screen->Exclusive()) displaced = CloseUIsWithTag(screen->Owner().Tag(), &screen->Owner());
  if (a_push) {
    m_popStack.push_back({screen, displaced});
    OnPopStackChanged.Raise();
  }
  return screen.Get();
}

void UIManager::DropUI(UIPrefab& a_ui) {
  const Ref<UIPrefab> screen = &a_ui;
  if (std::ranges::find(m_forceDestroy, screen) == m_forceDestroy.end()) m_forceDestroy.push_back(screen);
  ReleaseUI(&a_ui, true);
  Destroy(&a_ui.Owner());
}

void UIManager::PopUI() {
  if (m_popStack.empty()) return;
  const Pushed last = m_popStack.back();
  m_popStack.pop_back();
  OpenUI(last.displaced);
  CloseUI(last.screen.Get());
  OnPopStackChanged.Raise();
}

// --- Queries for open screens ---

UIPrefab* UIManager::GetTopUI(float a_priority, bool a_inclusive) const {
  for (const Ref<UIPrefab>& screen : m_openUIs) {
    if (!IsThere(screen)) continue;
    if (screen->Priority() < a_priority || (a_inclusive && screen->Priority() == a_priority)) return screen.Get();
  }
  return nullptr;
}
int32_t UIManager::GetTopTID(float a_priority, bool a_inclusive) const {
  const UIPrefab* top = GetTopUI(a_priority, a_inclusive);
  return top ? top->TID() : 0;
}

UIPrefab* UIManager::GetNextUI(const UIPrefab* a_ui) const {
  auto found = std::ranges::find(m_openUIs, a_ui, &Ref<UIPrefab>::Get);
  if (!a_ui || found == m_openUIs.end()) return nullptr;
  found = std::find_if(found + 1, m_openUIs.end(), IsThere);
  return found == m_openUIs.end() ? nullptr : found->Get();
}
int32_t UIManager::GetNextTID(int32_t a_tid) const {
  const auto found =
      std::ranges::find_if(m_openUIs, [&](const Ref<UIPrefab>& a) { return IsThere(a) && a->TID() == a_tid; });
  const UIPrefab* next = found == m_openUIs.end() ? nullptr : GetNextUI(found->Get());
  return next ? next->TID() : 0;
}

void UIManager::MarkUIOpen(UIPrefab& a_ui) {
  const Ref<UIPrefab> screen = &a_ui;
  Screens& instances = FindOrAdd(a_ui.TID()).screens;
  std::erase(instances, screen);
  instances.push_back(screen);

  std::erase_if(m_openUIs, [&](const Ref<UIPrefab>& a_other) { return !a_other || a_other == screen; });
  const auto place = std::ranges::find_if(m_openUIs, [&](const Ref<UIPrefab>& a_other) {
    if (a_other->Priority() > a_ui.Priority()) return false;
    return a_other->Priority() < a_ui.Priority() || a_ui.IsModal() || !a_other->IsModal();
  });
  m_openUIs.insert(place, screen);
}

void UIManager::SortUI(UIPrefab& a_ui) {
  MarkUIOpen(a_ui);

  SceneObject& object = a_ui.Owner();
  if (!object.Parent() && IsTag(a_ui.ParentTag())) {
    SceneObject* parent = Scenes::FindTag(a_ui.ParentTag());
    if (parent) object.SetParent(parent, Keep::Local);
  }
  const SceneObject* parent = object.Parent();
  if (!parent) return;

  int order = 0;
  int others = 0;
  for (int i = 0; i < parent->ChildCount(); ++i) {
    if (parent->Child(i) == &object) continue;
    ++others;
    const UIPrefab* other = ScreenOf(parent->Child(i));
    if (!other || other->Priority() > a_ui.Priority()) continue;
    if (!a_ui.IsModal() && other->IsModal() && other->Priority() == a_ui.Priority()) break;
    order = others;
  }
  object.SetOrder(order);
  if (a_ui.IsModal()) UpdateModalOverlay();
}

void UIManager::UpdateModalOverlay() {
  Ref<SceneObject> overlay;
  const auto top = std::ranges::find_if(m_openUIs, [](const Ref<UIPrefab>& a_ui) {
    return IsInUse(a_ui) && a_ui->IsModal() && a_ui->Owner().Parent() && a_ui->Owner().Parent()->Rect();
  });
  if (top != m_openUIs.end()) {
    const Ref<UIPrefab> screen = *top;
    Ref<SceneObject>& kept = m_modalOverlays[screen->ModalTID()];
    if (!kept || kept->WillBeDestroyed()) {
      kept = InstantiateAsset(screen->ModalTID());
      if (kept) kept->KeepAcrossScenes();
    }
    overlay = kept;
    if (overlay) {
      SceneObject* parent = screen->Owner().Parent();
      int order = screen->Owner().Order();
      if (overlay->Parent() != parent) {
        overlay->SetParent(parent, Keep::Local);
      } else if (overlay->Order() < order) {
        --order;
      }
      overlay->SetOrder(order);
      if (!overlay->Active()) overlay->SetActive(true);
      OnModalOverlayChanged.Raise(overlay.Get());
    }
  }

  if (overlay == m_modalOverlay) return;
  const Ref<SceneObject> old = std::exchange(m_modalOverlay, overlay);
  if (!old || !old->Active()) return;
  old->SetActive(false);
  if (overlay) {
    old->SetParent(nullptr, Keep::Local);
    old->KeepAcrossScenes();
  } else {
    OnModalOverlayChanged.Raise(nullptr);
  }
}

// --- Closing ---

void UIManager::CloseUI(UIPrefab* a_ui) {
  if (a_ui && !a_ui->Destroyed()) a_ui->CloseSelf();
}
void UIManager::CloseUI(SceneObject* a_object) {
  CloseUI(ScreenOf(a_object));
}
void UIManager::CloseUI(Component* a_component) {
  if (a_component && !a_component->Destroyed()) CloseUI(ScreenOf(&a_component->Owner()));
}

void UIManager::CloseUI(int32_t a_tid, bool a_forceDestroy) {
  const Instances* instances = Find(a_tid);
  if (a_tid == 0 || !instances) return;
  const Screens screens = instances->screens;  // copied because closing changes the list
  for (auto screen = screens.rbegin(); screen != screens.rend(); ++screen) {
    if (!IsThere(*screen)) continue;
    if (a_forceDestroy && std::ranges::find(m_forceDestroy, *screen) == m_forceDestroy.end()) {
      m_forceDestroy.push_back(*screen);
    }
    CloseUI(screen->Get());
  }
  if (Instances* left = Find(a_tid)) {
    std::erase_if(left->screens, [](const Ref<UIPrefab>& a_ui) { return !a_ui; });
    if (left->screens.empty()) RemoveInstances(a_tid);
  }
}

int32_t UIManager::CloseUIsWithTag(const std::string& a_tag, SceneObject* a_except) {
  if (!IsTag(a_tag)) return 0;
  int32_t first = 0;
  const std::vector<SceneObject*> found = Scenes::AllWithTag(a_tag);
  const std::vector<Ref<SceneObject>> objects(found.begin(), found.end());
  for (auto object = objects.rbegin(); object != objects.rend(); ++object) {
    const Ref<UIPrefab> screen = *object == a_except ? nullptr : ScreenOf(object->Get());
    if (!IsThere(screen)) continue;
    if (first == 0) first = screen->TID();
    CloseUI(screen.Get());
  }
  return first;
}

void UIManager::ClearUIs(float a_priority, bool a_inclusive) {
  while (!m_openUIs.empty()) {
    const Ref<UIPrefab> lowest = m_openUIs.back();
    if (!lowest) {
      m_openUIs.pop_back();
      continue;
    }
    if (lowest->Priority() > a_priority || (!a_inclusive && lowest->Priority() == a_priority)) break;
    ReleaseUI(lowest.Get(), false);
  }
  if (!m_popStack.empty()) {
    m_popStack.clear();
    OnPopStackChanged.Raise();
  }
  UpdateModalOverlay();
}

// Deactivating the object makes the screen call this function again; the second call returns early.
void UIManager::ReleaseUI(UIPrefab* a_ui, bool a_updateOverlay) {
  const Ref<UIPrefab> screen = a_ui;
  if (!screen || std::erase(m_openUIs, screen) == 0) return;
  if (a_updateOverlay && screen->IsModal()) UpdateModalOverlay();

  const int32_t tid = screen->TID();
  const bool isForced = std::ranges::find(m_forceDestroy, screen) != m_forceDestroy.end();
  if (m_cachingUI.contains(tid) || (!screen->DestroyOnClose() && !isForced)) {
    screen->Owner().SetActive(false);
    return;
  }
  if (Instances* instances = Find(tid)) {
    std::erase(instances->screens, screen);
    if (instances->screens.empty()) RemoveInstances(tid);
  }
  std::erase(m_forceDestroy, screen);
  Destroy(&screen->Owner());
}

// --- Caching ---

void UIManager::CacheUI(int32_t a_tid, int32_t a_count, int32_t a_maxPerFrame) {
  const Instances* instances = Find(a_tid);
  if (a_tid == 0 || (instances && !instances->screens.empty())) return;
  Start(AsyncLoadAsset(a_tid, [this, a_count, a_maxPerFrame](EngineObject* a_loaded) {
    UIAsyncLoadComplete(a_loaded, a_count, a_maxPerFrame);
  }));
}

void UIManager::UIAsyncLoadComplete(EngineObject* a_loaded, int32_t a_count, int32_t a_maxPerFrame) {
  const Ref<SceneObject> loaded = As<SceneObject>(Ref<EngineObject>(a_loaded));
  const int32_t tid = loaded ? TemplateID::IdOf(loaded->Get<TemplateID>()) : 0;
  if (tid == 0) return;
  FindOrAdd(tid);
  if (a_maxPerFrame > 0 && a_maxPerFrame < a_count) {
    Start(DelayPreInstanceCR(a_count, a_maxPerFrame, tid, loaded));
    return;
  }
  m_cachingUI.insert(tid);
  while (static_cast<int32_t>(FindOrAdd(tid).screens.size()) < a_count && PreInstanceItem(*loaded, tid)) {
  }
  m_cachingUI.erase(tid);
}

// An active copy registers itself before it is hidden again. An inactive copy has not read its template id yet, so it
// is registered here.
bool UIManager::PreInstanceItem(const SceneObject& a_template, int32_t a_tid) {
  SceneObject* copy = SceneObject::Clone(a_template);
  UIPrefab* screen = ScreenOf(copy);
  if (!screen) {
    DestroyNow(copy);
    return false;
  }
  if (!copy->Active()) FindOrAdd(a_tid).screens.push_back(screen);
  copy->SetActive(false);
  return true;
}

Routine UIManager::DelayPreInstanceCR(int32_t a_count, int32_t a_maxPerFrame, int32_t a_tid,
                                      Ref<SceneObject> a_template) {
  co_await NextFrame();
  m_cachingUI.insert(a_tid);
  bool hasFailed = false;
  while (true) {
    const int32_t remaining = a_count - static_cast<int32_t>(FindOrAdd(a_tid).screens.size());
    if (remaining < 1 || hasFailed) break;
    for (int32_t i = std::min(a_maxPerFrame, remaining); i > 0 && !hasFailed; --i) {
      hasFailed = !a_template || !PreInstanceItem(*a_template, a_tid);
    }
    co_await NextFrame();
  }
  m_cachingUI.erase(a_tid);
}

// --- Instantiating templates ---

SceneObject* UIManager::InstantiateAsset(int32_t a_tid) {
  if (OnInstantiateAsset) return OnInstantiateAsset(a_tid);
  AssetFactory* factory = AssetFactory::Instance();
  return factory ? factory->InstantiateAsset(a_tid) : nullptr;
}
UIPrefab* UIManager::InstantiateUIPrefab(int32_t a_tid) {
  if (OnInstantiateUIPrefab) return OnInstantiateUIPrefab(a_tid);
  AssetFactory* factory = AssetFactory::Instance();
  return factory ? factory->InstantiateComponent<UIPrefab>(a_tid) : nullptr;
}
Routine UIManager::AsyncLoadAsset(int32_t a_tid, LoadCallback a_callback) {
  if (OnAsyncLoadAsset) return OnAsyncLoadAsset(a_tid, std::move(a_callback));
  AssetFactory* factory = AssetFactory::Instance();
  return factory ? factory->AsyncLoadAsset<SceneObject>(a_tid, std::move(a_callback)) : Routine();
}

}  // namespace qorv
