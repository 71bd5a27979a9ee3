#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "engine/scene/NameIndex.h"
#include "engine/scene/SceneTree.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"

namespace qorv {

// The properties that content files and animations can set by name. Copying a tree does not use them.
QORV_DESCRIBE(SceneObject) {
  type.Namespace("Engine");
  type.Property("name", &Self::Name, &Self::SetName);
  type.Property("active", &Self::Active, &Self::SetActive);
  type.Property("tag", &Self::Tag, &Self::SetTag);
  type.Property("layer", &Self::Layer, &Self::SetLayer);
  type.Property("at", &Self::LocalPosition, &Self::SetLocalPosition);
  type.Property("turn", &Self::LocalAngles, &Self::SetLocalAngles);
  type.Property("scale", &Self::LocalScale, &Self::SetLocalScale);
}

static LogSubSystem& Channel() {
  static LogSubSystem& SubSys = LogSubSystem::Create("Engine", LogLevel::All);
  return SubSys;
}

SceneObject::SceneObject() = default;

SceneObject::~SceneObject() {
  if (Destroyed() && m_parent) m_parent->DropReference();  // the counterpart of AddReference in SceneTree::Release
  // A template is no longer referenced. Children that are still referenced become separate templates. Components cannot
  // exist without an object, so they are marked as destroyed and moved to a placeholder.
  for (const Ref<SceneObject>& child : m_children) child.Peek()->m_parent = nullptr;
  static SceneObject& s_gone = *new SceneObject;
  for (const Ref<Component>& component : m_components) {
    component.Peek()->m_owner = &s_gone;
    component.Peek()->MarkDestroyed();
    s_gone.AddReference();
  }
}

SceneObject* SceneObject::New(std::string a_name, SceneObject* a_parent) {
  const Ref<SceneObject> object = NewTemplate(std::move(a_name));
  object->Enter(a_parent);
  return object.Peek();
}

Ref<SceneObject> SceneObject::NewTemplate(std::string a_name) {
  Ref<SceneObject> object = qorv::New<SceneObject>();
  object->m_name = std::move(a_name);
  return object;
}

void SceneObject::Enter(SceneObject* a_parent) {
  const Ref<SceneObject> tree(this);
  SceneTree::Enter({&tree, 1}, a_parent);
}

void SceneObject::SetParent(SceneObject* a_parent, Keep a_keep) {
  if (a_parent == m_parent || Destroyed()) return;
  if (a_parent && (a_parent->Destroyed() || a_parent->IsInside(this) || (m_inScene && !a_parent->m_inScene))) {
    log::Final(Channel().Error() + *this + " cannot be moved below " + *a_parent);
    return;
  }
  SceneTree::Move(*this, a_parent, a_keep);
}

SceneObject* SceneObject::Child(int a_index) const {
  if (a_index < 0 || a_index >= ChildCount()) {
    throw IndexOutOfRange(ToText() + " has no child " + std::to_string(a_index));
  }
  return m_children[static_cast<size_t>(a_index)].Peek();
}

SceneObject* SceneObject::FindChild(std::string_view a_name) const {
  for (const Ref<SceneObject>& child : m_children) {
    if (child.Peek()->m_name == a_name) return child.Peek();
  }
  return nullptr;
}

bool SceneObject::IsInside(const SceneObject* a_ancestor) const {
  const SceneObject* object = this;
  while (object && object != a_ancestor) object = object->m_parent;
  return object != nullptr;
}

void SceneObject::SetName(std::string a_name) {
  if (m_inScene) SceneTree::Names().Remove(*this);
  m_name = std::move(a_name);
  if (m_inScene) SceneTree::Names().Add(*this);
}

void SceneObject::SetLayer(int a_layer) {
  if (a_layer < 0 || a_layer > 31) throw IndexOutOfRange("There is no layer " + std::to_string(a_layer));
  m_layer = a_layer;
}

int SceneObject::Order() const {
  if (Destroyed() || (!m_parent && !m_inScene)) return 0;
  const SceneTree::Trees& siblings = SceneTree::Siblings(m_parent);
  auto place = std::ranges::find(siblings, this, [](const Ref<SceneObject>& a) { return a.Peek(); });
  return static_cast<int>(place - siblings.begin());
}

void SceneObject::SetOrder(int a_order) {
  if (Destroyed() || (!m_parent && !m_inScene)) return;
  SceneTree::Trees& siblings = SceneTree::Siblings(m_parent);
  const int before = Order();
  const int after = std::clamp(a_order, 0, static_cast<int>(siblings.size()) - 1);
  if (before == after) return;
  const auto from = siblings.begin() + before;
  const auto to = siblings.begin() + after;
  before < after ? std::rotate(from, from + 1, to + 1) : std::rotate(to, from, from + 1);
  SceneTree::NotifyChildrenChanged(m_parent);
}

void SceneObject::MoveLast() {
  SetOrder(INT_MAX);
}

SceneObject* SceneObject::Root() const {
  const SceneObject* object = this;
  while (object->m_parent) object = object->m_parent;
  return const_cast<SceneObject*>(object);
}

void SceneObject::KeepAcrossScenes() {
  Root()->m_isKept = true;
}

void SceneObject::SetActive(bool a_active) {
  if (m_active == a_active) return;
  m_active = a_active;
  SceneTree::Update(*this);
}

Component* SceneObject::Add(const TypeInfo& a_type) {
  const Ref<Object> made = a_type.Is(Component::StaticType()) ? a_type.Create() : nullptr;
  if (!made) throw WrongType("Not a component that can be created: " + a_type.FullName());
  Component* component = static_cast<Component*>(made.Peek());
  SceneTree::Attach(*component, *this);
  return component;
}

Component* SceneObject::Get(const TypeInfo& a_type) const {
  for (const Ref<Component>& component : m_components) {
    if (component && component->Type().Fits(a_type)) return component.Peek();
  }
  return nullptr;
}

// --- Placement ---

const SceneObject::WorldPlace& SceneObject::World() const {
  const WorldPlace* above = m_parent ? &m_parent->World() : nullptr;
  const uint32_t parentVersion = above ? above->version : 0;
  if (m_world.isCurrent && m_world.parentVersion == parentVersion) return m_world;
  m_world.matrix = Matrix4x4::FromPlacement(m_localPosition, m_localRotation, m_localScale);
  m_world.rotation = m_localRotation;
  if (above) {
    m_world.matrix = above->matrix * m_world.matrix;
    m_world.rotation = above->rotation * m_localRotation;
  }
  m_world.parentVersion = parentVersion;
  m_world.isCurrent = true;
  ++m_world.version;
  return m_world;
}

ScreenRect& SceneObject::MakeRect() {
  if (!m_rect) Add<ScreenRect>();
  return *m_rect;
}

Vector3 SceneObject::LocalPosition() const {
  return m_localPosition;
}
void SceneObject::SetLocalPosition(Vector3 a_position) {
  m_localPosition = a_position;
  Moved();
  if (m_rect) m_rect->OnPositionSet();
}

void SceneObject::Turned() {
  Moved();
  if (m_rect) m_rect->OnRotationSet();
}

Vector3 SceneObject::Position() const {
  const Matrix4x4& matrix = World().matrix;
  return {matrix(0, 3), matrix(1, 3), matrix(2, 3)};
}
void SceneObject::SetPosition(Vector3 a_position) {
  SetLocalPosition(m_parent ? m_parent->PointToLocal(a_position) : a_position);
}

Quaternion SceneObject::LocalRotation() const {
  return m_localRotation;
}
void SceneObject::SetLocalRotation(Quaternion a_rotation) {
  m_localRotation = a_rotation.Normalized();
  m_hasLocalAngles = false;
  Turned();
}

Quaternion SceneObject::Rotation() const {
  return World().rotation;
}
void SceneObject::SetRotation(Quaternion a_rotation) {
  SetLocalRotation(m_parent ? m_parent->Rotation().Inverse() * a_rotation : a_rotation);
}

// Removes rounding errors from angles that were calculated from a rotation: 89.99999 becomes 90.
static Vector3 ReadAngles(Quaternion a_rotation) {
  auto whole = [](float a_angle) {
    const float nearest = std::round(a_angle);
    if (std::fabs(a_angle - nearest) > 0.001f) return a_angle;
    return nearest == 360 ? 0 : nearest;
  };
  const Vector3 angles = a_rotation.ToEuler();
  return {whole(angles.x), whole(angles.y), whole(angles.z)};
}

Vector3 SceneObject::LocalAngles() const {
  return m_hasLocalAngles ? m_localAngles : ReadAngles(m_localRotation);
}
void SceneObject::SetLocalAngles(Vector3 a_degrees) {
  SetLocalRotation(Quaternion::FromEuler(a_degrees));
  m_localAngles = a_degrees;
  m_hasLocalAngles = true;
}

Vector3 SceneObject::Angles() const {
  const bool isTurned = m_parent && m_parent->Rotation() != Quaternion::Identity;
  return isTurned ? ReadAngles(Rotation()) : LocalAngles();
}
void SceneObject::SetAngles(Vector3 a_degrees) {
  const bool isTurned = m_parent && m_parent->Rotation() != Quaternion::Identity;
  isTurned ? SetRotation(Quaternion::FromEuler(a_degrees)) : SetLocalAngles(a_degrees);
}

Vector3 SceneObject::LocalScale() const {
  return m_localScale;
}
void SceneObject::SetLocalScale(Vector3 a_scale) {
  m_localScale = a_scale;
  Turned();
}

Vector3 SceneObject::WorldScale() const {
  if (!m_parent) return m_localScale;
  const Vector3 above = m_parent->WorldScale();
  if ((above.x == above.y && above.y == above.z) || m_localRotation == Quaternion::Identity) {
    return Scale(above, m_localScale);
  }
  // A rotated object below a non-uniformly scaled one: remove the rotation from the matrix and read the scale.
  const Quaternion back = Rotation().Inverse();
  const Matrix4x4& matrix = World().matrix;
  return {(back * matrix.Direction(Vector3::Right)).x, (back * matrix.Direction(Vector3::Up)).y,
          (back * matrix.Direction(Vector3::Forward)).z};
}
void SceneObject::SetWorldScale(Vector3 a_scale) {
  const Vector3 above = m_parent ? m_parent->WorldScale() : Vector3::One;
  auto share = [](float a_wanted, float a_above) { return a_above == 0 ? 0 : a_wanted / a_above; };
  SetLocalScale({share(a_scale.x, above.x), share(a_scale.y, above.y), share(a_scale.z, above.z)});
}

Vector3 SceneObject::PointToWorld(Vector3 a_local) const {
  return World().matrix.Point(a_local);
}
Vector3 SceneObject::PointToLocal(Vector3 a_world) const {
  return WorldToLocal().Point(a_world);
}
Vector3 SceneObject::VectorToWorld(Vector3 a_local) const {
  return World().matrix.Direction(a_local);
}
Vector3 SceneObject::VectorToLocal(Vector3 a_world) const {
  return WorldToLocal().Direction(a_world);
}
const Matrix4x4& SceneObject::LocalToWorld() const {
  return World().matrix;
}
Matrix4x4 SceneObject::WorldToLocal() const {
  const Matrix4x4 back = World().matrix.Inverse();
  if (back(3, 3) != 0) return back;
  // The matrix has no inverse, because an object is scaled to 0 along an axis. Map that axis to 0 and invert the other
  // ones.
  auto share = [](float a_scale) { return a_scale == 0 ? 0 : 1 / a_scale; };
  const Vector3 scale(share(m_localScale.x), share(m_localScale.y), share(m_localScale.z));
  const Matrix4x4 own = Matrix4x4::FromPlacement({}, {}, scale) *
                        Matrix4x4::FromPlacement({}, m_localRotation.Inverse(), Vector3::One) *
                        Matrix4x4::FromPlacement(-m_localPosition, {}, Vector3::One);
  return m_parent ? own * m_parent->WorldToLocal() : own;
}
uint32_t SceneObject::PlacementVersion() const {
  return World().version;
}

void SceneObject::Turn(Vector3 a_ownAxis, float a_degrees) {
  SetLocalRotation(m_localRotation * Quaternion::FromAxis(a_ownAxis, a_degrees));
}
void SceneObject::LookAt(Vector3 a_point, Vector3 a_up) {
  SetRotation(Quaternion::Look(a_point - Position(), a_up));
}

}  // namespace qorv
