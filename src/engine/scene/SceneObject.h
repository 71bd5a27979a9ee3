// A node of a scene: a name, a place, children, and components that give it behaviour. Its scene owns it; a Ref held
// elsewhere keeps only the shell alive.
//
// A tree outside any scene is a template: it can be read, filled and copied, and no hook of it runs. Authored trees
// are such templates. Enter() puts a finished tree into the scene and runs its hooks.
#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"

namespace qorv {

// Which placement a new parent leaves as it was. In the world a rectangle keeps its size, too, and the edges of a
// parent hold it no longer. Locally it keeps its anchors: one that is held by edges takes its size from the new parent.
enum class Keep { Local, World };

class SceneObject final : public EngineObject {
  QORV_TYPE(SceneObject, EngineObject)
 public:
  SceneObject();
  ~SceneObject() override;

  // At the root of the active scene, or below a parent; active. Below a template it becomes a part of that.
  static SceneObject* New(std::string a_name, SceneObject* a_parent = nullptr);
  static Ref<SceneObject> NewTemplate(std::string a_name);
  // A copy of a template or of a live tree, called "name(Clone)", at the same local place (engine/content/Clone.cpp).
  static SceneObject* Clone(const SceneObject& a_source, SceneObject* a_parent = nullptr);

  void SetName(std::string a_name) override;
  bool IsTemplate() const { return !m_inScene; }
  void Enter(SceneObject* a_parent = nullptr);

  // The tree. Hidden and doomed children count; a template's children are templates.
  SceneObject* Parent() const { return m_parent; }
  void SetParent(SceneObject* a_parent, Keep a_keep);  // none: the root of the scene; becomes the last child
  int ChildCount() const { return static_cast<int>(m_children.size()); }
  SceneObject* Child(int a_index) const;
  SceneObject* FindChild(std::string_view a_name) const;  // direct children only, exact name
  bool IsInside(const SceneObject* a_ancestor) const;     // itself counts
  int Order() const;                                      // the place among its siblings
  void SetOrder(int a_order);
  void MoveFirst() { SetOrder(0); }
  void MoveLast();
  SceneObject* Root() const;
  void KeepAcrossScenes();  // called on the root of a tree

  bool Active() const { return m_active; }  // the own switch
  bool Shown() const { return m_shown; }    // active, and so are all parents; never for templates
  void SetActive(bool a_active);
  // How often it was hidden: who holds on to it finds out whether it was in between.
  uint16_t Hidings() const { return m_hidings; }

  const std::string& Tag() const { return m_tag; }
  void SetTag(std::string a_tag) { m_tag = std::move(a_tag); }
  int Layer() const { return m_layer; }
  void SetLayer(int a_layer);  // 0 to 31

  // Components. Search order: the object itself, then its tree depth-first in child order; parents: itself, then up.
  // T is a class, a base class or an interface.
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

  // The part that lays the object out on a screen; none for objects of the world. It is one of the components, made
  // by MakeRect, by Add<ScreenRect>(), or by adding any screen control. SetLocalPosition and SetParent tell it; it
  // writes the local position itself when the layout moves the object.
  ScreenRect* Rect() const { return m_rect; }
  ScreenRect& MakeRect();

  // Placement. Angles that were set read back as they were set.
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
  Vector3 PointToWorld(Vector3 a_local) const;  // with scale
  Vector3 PointToLocal(Vector3 a_world) const;
  Vector3 VectorToWorld(Vector3 a_local) const;  // with scale, without position
  Vector3 VectorToLocal(Vector3 a_world) const;
  Vector3 DirectionToLocal(Vector3 a_world) const { return Rotation().Inverse() * a_world; }
  const Matrix4x4& LocalToWorld() const;
  Matrix4x4 WorldToLocal() const;
  void Turn(Vector3 a_ownAxis, float a_degrees);
  void LookAt(Vector3 a_point, Vector3 a_up = Vector3::Up);
  // Rises whenever the world placement changed; views compare it instead of the matrix.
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

  // The placement in the world, brought up to date along the way to the root when it is asked for.
  struct WorldPlace {
    Matrix4x4 matrix;
    Quaternion rotation;
    uint32_t version = 0;
    uint32_t parentVersion = 0;
    bool isCurrent = false;  // as far as the object itself is concerned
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
  Vector3 m_localAngles;  // that m_localRotation was set from
  bool m_hasLocalAngles = false;
  Vector3 m_localScale = Vector3::One;
  mutable WorldPlace m_world;

  SceneObject* m_nextByName = nullptr;  // see NameIndex
  SceneObject** m_placeByName = nullptr;

  std::string m_tag = "Untagged";
  int m_layer = 0;
  bool m_active = true;
  bool m_shown = false;
  bool m_inScene = false;
  bool m_isKept = false;    // a root that stays when the scene changes
  bool m_isEnding = false;  // never shown again
  uint16_t m_hidings = 0;
};

template <class T>
T* Component::Get() const {
  return m_owner->Get<T>();
}

}  // namespace qorv
