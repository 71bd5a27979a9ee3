// A node of the scene tree with a name, a position, children, and components that give it behaviour. The scene owns its
// objects. A Ref does not keep an object in the scene, but only its memory.
//
// A tree outside of the scene is a template. It can be read, changed and copied, but its hooks do not run. Trees from
// content files are templates. Enter adds a finished tree to the scene and runs its hooks.
#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"

namespace qorv {

// Whether SetParent preserves the local or the world placement. With World, a rectangle also keeps its size and is no
// longer attached to the edges of its parent. With Local, it keeps its anchors, so its size may depend on the new
// parent.
enum class Keep { Local, World };

class SceneObject final : public EngineObject {
  QORV_TYPE(SceneObject, EngineObject)
 public:
  SceneObject();
  ~SceneObject() override;

  // Creates an active object at the root of the scene or below a parent. Below a template, it becomes a part of that
  // template.
  static SceneObject* New(std::string a_name, SceneObject* a_parent = nullptr);
  static Ref<SceneObject> NewTemplate(std::string a_name);
  // Adds a copy of a template or a live tree to the scene, with the same local placement and the name "name(Clone)".
  static SceneObject* Clone(const SceneObject& a_source, SceneObject* a_parent = nullptr);

  void SetName(std::string a_name) override;
  bool IsTemplate() const { return !m_inScene; }
  void Enter(SceneObject* a_parent = nullptr);

  // The tree. Includes hidden children and those that will be destroyed at the end of the frame.
  SceneObject* Parent() const { return m_parent; }
  void SetParent(SceneObject* a_parent, Keep a_keep);  // null: the root of the scene; becomes the last child
  int ChildCount() const { return static_cast<int>(m_children.size()); }
  SceneObject* Child(int a_index) const;
  SceneObject* FindChild(std::string_view a_name) const;  // searches direct children by exact name
  bool IsInside(const SceneObject* a_ancestor) const;     // true for the object itself, too
  int Order() const;                                      // index among its siblings
  void SetOrder(int a_order);
  void MoveFirst() { SetOrder(0); }
  void MoveLast();
  SceneObject* Root() const;
  void KeepAcrossScenes();  // applies to the whole tree

  bool Active() const { return m_active; }  // the object's own setting
  // True if the object and all its parents are active; always false for templates.
  bool Shown() const { return m_shown; }
  void SetActive(bool a_active);
  // The number of times that the object was hidden. Tells whether it was hidden between two points in time.
  uint16_t HideCount() const { return m_hideCount; }

  const std::string& Tag() const { return m_tag; }
  void SetTag(std::string a_tag) { m_tag = std::move(a_tag); }
  int Layer() const { return m_layer; }
  void SetLayer(int a_layer);  // 0 to 31

  // Components. GetInChildren searches the object itself, then its tree depth-first in child order. GetInParents
  // searches the object itself, then its parents upwards. T can be a class, a base class or an interface.
  Component* Add(const TypeInfo& a_type);
  template <class T>
  T* Add() {
    return static_cast<T*>(Add(T::StaticType()));
  }
  template <class T>
  T* GetOrAdd() {
    T* found = Get<T>();
    return found ? found : Add<T>();
  }
  const std::vector<Ref<Component>>& Components() const { return m_components; }
  Component* Get(const TypeInfo& a_type) const;
  template <class T>
  T* Get() const {
    for (const Ref<Component>& component : m_components) {
      if (T* found = Match<T>(component)) return found;
    }
    return nullptr;
  }
  template <class T>
  T* GetInChildren(bool a_hidden = false) const {
    if (!a_hidden && !m_shown && m_inScene) return nullptr;
    if (T* found = Get<T>()) return found;
    for (const Ref<SceneObject>& child : m_children) {
      if (!a_hidden && !child.Peek()->m_active) continue;
      if (T* found = child.Peek()->GetInChildren<T>(a_hidden)) return found;
    }
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetAllInChildren(bool a_hidden = false) const {
    std::vector<T*> found;
    Collect(a_hidden, found);
    return found;
  }
  template <class T>
  T* GetInParents() const {
    for (const SceneObject* object = this; object; object = object->m_parent) {
      if (T* found = object->Get<T>()) return found;
    }
    return nullptr;
  }

  // The component that places the object on a screen; null for objects of the world. Created by MakeRect, by
  // Add<ScreenRect>(), or by adding a screen control. SetLocalPosition and SetParent update it, and it updates the
  // local position when the layout changes.
  ScreenRect* Rect() const { return m_rect; }
  ScreenRect& MakeRect();

  // Placement. LocalAngles returns exactly what SetLocalAngles has set.
  Vector3 LocalPosition() const;
  void SetLocalPosition(Vector3 a_position);
  Vector3 Position() const;
  void SetPosition(Vector3 a_position);
  Quaternion LocalRotation() const;
  void SetLocalRotation(Quaternion a_rotation);
  Quaternion Rotation() const;
  void SetRotation(Quaternion a_rotation);
  Vector3 LocalAngles() const;
  void SetLocalAngles(Vector3 a_degrees);
  Vector3 Angles() const;
  void SetAngles(Vector3 a_degrees);
  Vector3 LocalScale() const;
  void SetLocalScale(Vector3 a_scale);
  Vector3 WorldScale() const;
  Vector3 Forward() const { return Rotation() * Vector3::Forward; }
  Vector3 Up() const { return Rotation() * Vector3::Up; }
  Vector3 Right() const { return Rotation() * Vector3::Right; }
  Vector3 PointToWorld(Vector3 a_local) const;  // applies the scale
  Vector3 PointToLocal(Vector3 a_world) const;
  Vector3 VectorToWorld(Vector3 a_local) const;  // applies the scale, but not the position
  Vector3 VectorToLocal(Vector3 a_world) const;
  Vector3 DirectionToLocal(Vector3 a_world) const { return Rotation().Inverse() * a_world; }
  const Matrix4x4& LocalToWorld() const;
  Matrix4x4 WorldToLocal() const;
  void Turn(Vector3 a_ownAxis, float a_degrees);
  void LookAt(Vector3 a_point, Vector3 a_up = Vector3::Up);
  // Increases whenever the world placement changes. Cheaper to compare than the matrix.
  uint32_t PlacementVersion() const;

 private:
  friend class NameIndex;
  friend class SceneTree;
  friend class ScreenRect;
  friend class TreeCopy;

  template <class T>
  static T* Match(const Ref<Component>& a_component) {
    Component* component = a_component.Get();
    if constexpr (std::derived_from<T, Object>) {
      return component && component->Is(T::StaticType()) ? static_cast<T*>(component) : nullptr;
    } else {
      return dynamic_cast<T*>(component);
    }
  }
  template <class T>
  void Collect(bool a_hidden, std::vector<T*>& a_found) const {
    if (!a_hidden && !m_shown && m_inScene) return;
    for (const Ref<Component>& component : m_components) {
      if (T* found = Match<T>(component)) a_found.push_back(found);
    }
    for (const Ref<SceneObject>& child : m_children) {
      if (a_hidden || child.Peek()->m_active) child.Peek()->Collect(a_hidden, a_found);
    }
  }

  // The placement in the world. Updated on demand, together with that of all parents.
  struct WorldPlace {
    Matrix4x4 matrix;
    Quaternion rotation;
    uint32_t version = 0;
    uint32_t parentVersion = 0;
    bool isCurrent = false;  // false after the object's own placement has changed
  };
  const WorldPlace& World() const;
  void Moved() { m_world.isCurrent = false; }
  void Turned();
  void SetWorldScale(Vector3 a_scale);

  SceneObject* m_parent = nullptr;
  std::vector<Ref<SceneObject>> m_children;
  std::vector<Ref<Component>> m_components;

  ScreenRect* m_rect = nullptr;  // one of the components

  Vector3 m_localPosition;
  Quaternion m_localRotation;
  Vector3 m_localAngles;  // the angles from which m_localRotation was set
  bool m_hasLocalAngles = false;
  Vector3 m_localScale = Vector3::One;
  mutable WorldPlace m_world;

  SceneObject* m_nextByName = nullptr;  // the links of NameIndex
  SceneObject** m_placeByName = nullptr;

  std::string m_tag = "Untagged";
  int m_layer = 0;
  bool m_active = true;
  bool m_shown = false;
  bool m_inScene = false;
  bool m_isKept = false;            // a root object that is kept when the scene changes
  bool m_isBeingDestroyed = false;  // being destroyed; cannot be shown again
  uint16_t m_hideCount = 0;
};

template <class T>
T* Component::Get() const {
  return m_owner->Get<T>();
}

}  // namespace qorv
