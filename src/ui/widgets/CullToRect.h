// A virtualised list inside a ScrollView: each record has a placeholder of the right size, but only visible records
// have an entry, which is a scene object from a pool. This component is on the scrolled content; the screen owns the
// records and the pool.
//
//   m_pool = New<CullGameObjectPool>(m_entryTemplate, &Owner());
//   m_list->AddCullNode(New<CrystalNode>(m_pool, crystal));   // derived from PoolCullNodeData: binds entry and record
#pragma once

#include <functional>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class CullGameObjectPool;
class ScrollView;
class SizeHint;

// Base class of the list's records.
class CullNodeData : public Object {
  QORV_TYPE(CullNodeData, Object)
 public:
  ~CullNodeData() override;

  SceneObject* CullNode() const { return m_cullNode.Get(); }  // the placeholder; null if the record is not in a list
  bool IsVisible() const { return m_isVisible; }
  bool IsActive() const;

  virtual bool Contains(const Object* /*a_object*/) const { return false; }
  virtual void SetCullNode(Ref<SceneObject> a_cullNode);
  virtual void SetCullState(bool a_bShow) { m_isVisible = a_bShow; }
  virtual void UpdateLayout() = 0;
  virtual void AttachObject() = 0;
  virtual void DetachObject() = 0;

  static void CopyLayout(SceneObject* a_copyFrom, SizeHint* a_copyTo);

 protected:
  CullNodeData();

  Ref<SceneObject> m_cullNode;
  bool m_isVisible = false;
};

// A record that takes its entry from a pool while it is visible. Derived classes fill in the entry.
class PoolCullNodeData : public CullNodeData {
  QORV_TYPE(PoolCullNodeData, CullNodeData)
 public:
  explicit PoolCullNodeData(Ref<CullGameObjectPool> a_pool);
  ~PoolCullNodeData() override;

  void SetCullState(bool a_bShow) override;
  void UpdateLayout() override;
  void AttachObject() override;
  void DetachObject() override;

 protected:
  virtual void GetPoolInstance();      // overrides must call this first
  virtual void ReleasePoolInstance();  // overrides must call this last

  Ref<CullGameObjectPool> m_pool;
  Ref<SceneObject> m_instance;
};

// A record that owns its entry. The entry is activated while it is visible.
class ObjectCullNodeData : public CullNodeData {
  QORV_TYPE(ObjectCullNodeData, CullNodeData)
 public:
  explicit ObjectCullNodeData(Ref<SceneObject> a_object);
  ~ObjectCullNodeData() override;

  virtual void SetObject(Ref<SceneObject> a_object);

  bool Contains(const Object* a_object) const override;
  void SetCullState(bool a_bShow) override;
  void UpdateLayout() override;
  void AttachObject() override;
  void DetachObject() override {}

 private:
  Ref<SceneObject> m_object;
};

// A pool of list entries. The most recently released one is reused first.
class CullGameObjectPool final : public Object {
  QORV_TYPE(CullGameObjectPool, Object)
 public:
  CullGameObjectPool(Ref<SceneObject> a_template, Ref<SceneObject> a_defaultParent);
  ~CullGameObjectPool() override;

  SceneObject* Get();  // null without a template
  void Release(SceneObject* a_object);
  void Clear();  // also destroys the entries that are in use

  SceneObject* Template() const { return m_template.Get(); }
  SceneObject* DefaultParent() const { return m_defaultParent.Get(); }
  int32_t CountAll() const { return static_cast<int32_t>(m_instances.size()); }
  int32_t CountInactive() const { return static_cast<int32_t>(m_stack.size()); }
  int32_t CountActive() const { return CountAll() - CountInactive(); }

 private:
  Ref<SceneObject> m_template;
  Ref<SceneObject> m_defaultParent;
  std::vector<Ref<SceneObject>> m_instances;
  std::vector<Ref<SceneObject>> m_stack;
};

class CullToRect final : public Component {
  QORV_TYPE(CullToRect, Component)
 public:
  static constexpr const char* NODE_NAME = "CullNode";

  CullToRect();
  ~CullToRect() override;

  void AddCullNode(Ref<CullNodeData> a_data) { InsertCullNode(std::move(a_data), -1); }
  void InsertCullNode(Ref<CullNodeData> a_data, int32_t a_nIndex);  // a_nIndex < 0: at the end
  void RemoveCullNode(CullNodeData* a_data);
  void RemoveCullNodeOf(const Object* a_object);
  Ref<CullNodeData> RemoveCullNodeAt(int32_t a_nIndex);
  void SetCullNodeActive(CullNodeData* a_data, bool a_bActive);  // inactive records take up no space
  void SetCullNodeActiveOf(const Object* a_object, bool a_bActive);
  void SetCullNodeActiveAt(int32_t a_nIndex, bool a_bActive);
  CullNodeData* GetCullNodeData(const Object* a_object) const;  // first match; null if none contains it
  int32_t GetIndex(const Object* a_object) const;               // -1 if none contains it
  std::vector<Ref<CullNodeData>> CullNodes() const;
  template <class T>
  void GetCullNodes(std::vector<Ref<T>>& a_nodes) const {
    for (const Ref<CullNodeData>& node : CullNodes()) {
      if (Ref<T> found = As<T>(node)) a_nodes.push_back(std::move(found));
    }
  }
  // Returns a negative number if the first record comes before the second.
  using Comparer = std::function<int(CullNodeData*, CullNodeData*)>;
  void SortNodes(const Comparer& a_comparer);
  void Clear();
  void QueueCullCheck();  // updates the visible records at the end of the frame
  void ForceCullCheck();  // updates the visible records immediately

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnChildrenChanged() override;
  void OnRectChanged() override;

 private:
  struct Node {
    Ref<SceneObject> placeholder;
    Ref<CullNodeData> data;
  };

  std::vector<Node>::iterator Find(const SceneObject* a_placeholder);
  SceneObject* ChildAt(int32_t a_nIndex) const;  // may be null
  void UpdateCull();
  Routine CullCR();
  void OnScrolled(Vector2 a_position);

  // Set by the .tree file.
  Ref<SceneObject> m_cullRect;  // the visible area
  Vector2 m_padding;            // enlarges the visible area: x on the left and right, y at the top and bottom

  Ref<ScrollView> m_scroll;
  std::vector<Node> m_nodes;
  RoutineHandle m_queueCull;
};

}  // namespace qorv
