// Opens, orders, keeps and closes every screen. A screen is asked for by the id of its template, a scene object with a
// UIPrefab and a TemplateID:
//
//   ShopUI* shop = UIManager::Instance()->OpenUI<ShopUI>(settings.ShopTID());
//   UIManager::Instance()->CloseUI(shop);
//
// Later siblings lie on top: the manager keeps screens in the order of their priorities, and puts one shade (the
// "overlay") under the topmost modal one. Closed screens are kept for the next time unless they say otherwise.
#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "platform/instances/Singleton.h"
#include "ui/base/UIPrefab.h"

namespace qorv {

class UIManager final : public MonoSingleton<UIManager> {
  QORV_TYPE(UIManager, MonoSingleton<UIManager>)
 public:
  static constexpr float MAX_PRIORITY = 1000;

  static Event<> OnPopStackChanged;
  static Event<SceneObject*> OnModalOverlayChanged;  // each time that it is placed; none: there is none any more

  // Where screens come from; empty: the asset factory. The client root puts the asset cache here.
  using InstantiateAssetMethod = std::function<SceneObject*(int32_t a_tid)>;
  using InstantiateUIPrefabMethod = std::function<UIPrefab*(int32_t a_tid)>;
  using LoadCallback = std::function<void(EngineObject* a_object)>;
  using AsyncLoadAssetMethod = std::function<Routine(int32_t a_tid, LoadCallback a_callback)>;
  static InstantiateAssetMethod OnInstantiateAsset;
  static InstantiateUIPrefabMethod OnInstantiateUIPrefab;
  static AsyncLoadAssetMethod OnAsyncLoadAsset;

  // None for the id 0 and for what cannot be made. A screen that does not allow several is taken again, and comes to
  // the top of its priority.
  UIPrefab* OpenUI(int32_t a_tid, bool a_push = false);
  // What is wanted of the screen; recursive: also below its object. A screen without it does not stay open.
  template <class T>
  T* OpenUI(int32_t a_tid, bool a_push = false, bool a_recursive = false) {
    UIPrefab* screen = OpenUI(a_tid, a_push);
    if (!screen) return nullptr;
    T* found = a_recursive ? screen->Owner().GetInChildren<T>(true) : screen->Get<T>();
    if (!found) DropUI(*screen);
    return found;
  }
  // Opens it over what it displaces; PopUI brings that back.
  UIPrefab* PushUI(int32_t a_tid) { return OpenUI(a_tid, true); }
  template <class T>
  T* PushUI(int32_t a_tid) {
    return OpenUI<T>(a_tid, true);
  }
  void PopUI();

  // The newest open one.
  UIPrefab* GetUI(int32_t a_tid) const;
  template <class T>
  T* GetUI() const {
    for (const Instances& instances : m_instances) {
      UIPrefab* screen = NewestOpen(instances);
      if (T* found = screen ? screen->Get<T>() : nullptr) return found;
    }
    return nullptr;
  }
  bool IsOpen(int32_t a_tid) const { return GetUI(a_tid) != nullptr; }
  template <class T>
  bool IsOpen() const {
    return GetUI<T>() != nullptr;
  }

  // The topmost one of that priority or lower; not inclusive: only lower.
  UIPrefab* GetTopUI(float a_priority, bool a_inclusive) const;
  int32_t GetTopTID(float a_priority, bool a_inclusive) const;
  // The one below it.
  UIPrefab* GetNextUI(const UIPrefab* a_ui) const;
  int32_t GetNextTID(int32_t a_tid) const;
  SceneObject* ModalOverlay() const { return m_modalOverlay.Get(); }

  void CloseUI(UIPrefab* a_ui);
  void CloseUI(SceneObject* a_object);  // with the UIPrefab of the object
  void CloseUI(Component* a_component);
  // All of that template; forced: none of them is kept.
  void CloseUI(int32_t a_tid, bool a_forceDestroy = false);
  void DestroyUI(int32_t a_tid) { CloseUI(a_tid, true); }
  // The template of the first one that it closes, or 0.
  int32_t CloseUIsWithTag(const std::string& a_tag, SceneObject* a_except = nullptr);
  // Without animations, and without what was pushed.
  void ClearUIs(float a_priority, bool a_inclusive);

  // Loads a template ahead of time and makes so many screens of it, at most a_maxPerFrame in a frame; 0: all at once.
  void CacheUI(int32_t a_tid, int32_t a_count = 0, int32_t a_maxPerFrame = 0);

  // Said by screens.
  void SortUI(UIPrefab& a_ui);
  void ReleaseUI(UIPrefab* a_ui, bool a_updateOverlay);

  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnDestroyed() override;

 private:
  using Screens = std::vector<Ref<UIPrefab>>;
  struct Instances {
    int32_t tid;
    Screens screens;  // the one that was opened last is the last
  };
  struct Pushed {
    Ref<UIPrefab> screen;
    int32_t displaced;
  };

  static UIPrefab* NewestOpen(const Instances& a_instances);
  Instances* Find(int32_t a_tid);
  const Instances* Find(int32_t a_tid) const;
  Instances& FindOrAdd(int32_t a_tid);
  void Forget(int32_t a_tid);
  UIPrefab* FindToOpen(int32_t a_tid);
  void DropUI(UIPrefab& a_ui);

  void MarkUIOpen(UIPrefab& a_ui);
  void UpdateModalOverlay();

  void UIAsyncLoadComplete(EngineObject* a_loaded, int32_t a_count, int32_t a_maxPerFrame);
  bool PreInstanceItem(const SceneObject& a_template, int32_t a_tid);
  Routine DelayPreInstanceCR(int32_t a_count, int32_t a_maxPerFrame, int32_t a_tid, Ref<SceneObject> a_template);

  SceneObject* InstantiateAsset(int32_t a_tid);
  UIPrefab* InstantiateUIPrefab(int32_t a_tid);
  Routine AsyncLoadAsset(int32_t a_tid, LoadCallback a_callback);

  std::vector<Instances> m_instances;  // in the order in which the templates were first opened
  Screens m_openUIs;                   // the topmost first
  std::vector<Pushed> m_popStack;
  std::vector<Ref<UIPrefab>> m_forceDestroy;
  std::map<int32_t, Ref<SceneObject>> m_modalOverlays;
  Ref<SceneObject> m_modalOverlay;
  std::set<int32_t> m_cachingUI;
};

}  // namespace qorv
