// Opens, orders, caches and closes all screens. A screen is identified by the id of its template, a scene object with a
// UIPrefab and a TemplateID:
//
//   QorvShopUI* shop = UIManager::Get().OpenUI<QorvShopUI>(settings.ShopTID());
//   UIManager::Get().CloseUI(shop);
//
// Siblings are drawn in order, the last one on top. The manager sorts screens by their priorities and puts one dimming
// "overlay" below the topmost modal screen. Closed screens are kept for reuse unless their UIPrefab has DestroyOnClose.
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
  static Event<SceneObject*> OnModalOverlayChanged;  // null: the overlay was hidden

  // How templates are instantiated. If empty, AssetFactory is used. QorvSimClient installs the asset cache here.
  using InstantiateAssetMethod = std::function<SceneObject*(int32_t a_tid)>;
  using InstantiateUIPrefabMethod = std::function<UIPrefab*(int32_t a_tid)>;
  using LoadCallback = std::function<void(EngineObject* a_object)>;
  using AsyncLoadAssetMethod = std::function<Routine(int32_t a_tid, LoadCallback a_callback)>;
  static InstantiateAssetMethod OnInstantiateAsset;
  static InstantiateUIPrefabMethod OnInstantiateUIPrefab;
  static AsyncLoadAssetMethod OnAsyncLoadAsset;

  // Returns null for the id 0 and for templates that cannot be instantiated. A screen that is already open is reused
  // and moved to the top of its priority, unless it allows multiple instances.
  UIPrefab* OpenUI(int32_t a_tid, bool a_push = false);
  // Returns the component of type T of the opened screen, with a_recursive also from its child objects. If the screen
  // has no such component, destroys the screen and returns null.
  template <class T>
  T* OpenUI(int32_t a_tid, bool a_push = false, bool a_recursive = false) {
    UIPrefab* screen = OpenUI(a_tid, a_push);
    if (!screen) return nullptr;
    T* found = a_recursive ? screen->Owner().GetInChildren<T>(true) : screen->Get<T>();
    if (!found) DropUI(*screen);
    return found;
  }
  // Opens a screen and remembers the exclusive screen that it displaces; PopUI reopens that one.
  UIPrefab* PushUI(int32_t a_tid) { return OpenUI(a_tid, true); }
  template <class T>
  T* PushUI(int32_t a_tid) {
    return OpenUI<T>(a_tid, true);
  }
  void PopUI();

  // The most recently opened instance; null if none is open.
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

  // The topmost open screen with this priority or a lower one; only lower ones if a_inclusive is false.
  UIPrefab* GetTopUI(float a_priority, bool a_inclusive) const;
  int32_t GetTopTID(float a_priority, bool a_inclusive) const;
  // The open screen directly below a_ui.
  UIPrefab* GetNextUI(const UIPrefab* a_ui) const;
  int32_t GetNextTID(int32_t a_tid) const;
  SceneObject* ModalOverlay() const { return m_modalOverlay.Get(); }

  void CloseUI(UIPrefab* a_ui);
  void CloseUI(SceneObject* a_object);  // the screen whose UIPrefab is on this object
  void CloseUI(Component* a_component);
  // Closes all open instances of the template. With a_forceDestroy they are destroyed instead of being kept for reuse.
  void CloseUI(int32_t a_tid, bool a_forceDestroy = false);
  void DestroyUI(int32_t a_tid) { CloseUI(a_tid, true); }
  // Returns the template id of the first screen that was closed, or 0.
  int32_t CloseUIsWithTag(const std::string& a_tag, SceneObject* a_except = nullptr);
  // Closes the screens with this priority or a lower one (only lower ones if a_inclusive is false), the lowest first
  // and without animations. Clears the stack of pushed screens.
  void ClearUIs(float a_priority, bool a_inclusive);

  // Loads a template in advance and creates a_count hidden instances, at most a_maxPerFrame per frame (0: no limit).
  void CacheUI(int32_t a_tid, int32_t a_count = 0, int32_t a_maxPerFrame = 0);

  // Moves the screen to the place of its priority among its siblings. Called when a screen is shown. Call it again
  // after changing the screen's parent.
  void SortUI(UIPrefab& a_ui);
  // Called when a screen is hidden.
  void ReleaseUI(UIPrefab* a_ui, bool a_updateOverlay);

  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnDestroyed() override;

 private:
  using Screens = std::vector<Ref<UIPrefab>>;
  struct Instances {
    int32_t tid;
    Screens screens;  // the most recently opened one is last
  };
  struct Pushed {
    Ref<UIPrefab> screen;
    int32_t displaced;
  };

  static UIPrefab* NewestOpen(const Instances& a_instances);
  Instances* Find(int32_t a_tid);
  const Instances* Find(int32_t a_tid) const;
  Instances& FindOrAdd(int32_t a_tid);
  void RemoveInstances(int32_t a_tid);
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

  std::vector<Instances> m_instances;  // in the order in which the templates were first opened or cached
  Screens m_openUIs;                   // topmost first
  std::vector<Pushed> m_popStack;
  std::vector<Ref<UIPrefab>> m_forceDestroy;
  std::map<int32_t, Ref<SceneObject>> m_modalOverlays;
  Ref<SceneObject> m_modalOverlay;
  std::set<int32_t> m_cachingUI;
};

}  // namespace qorv
