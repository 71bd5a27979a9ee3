/*
 * Connects the paths of a clip to fields in an object tree and writes the clip's values there. The
 * constructor looks up each path once, so that Apply only evaluates curves and swaps. For a fade,
 * StoreStart records the current numbers first, and Apply then blends from them. Targets may be
 * destroyed in the meantime, so their lifetime tokens are checked before each access.
 */
#include "engine/animation/ClipPose.h"

#include <algorithm>
#include <cmath>

#include "engine/view/Sprite.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

void CallComponents(SceneObject& a_object, const std::string& a_method, const Value& a_argument) {
  // A copy, because a called method may add or remove components. It also keeps them alive during
  // the loop.
  const std::vector<Ref<Component>> components = a_object.Components();
  for (const Ref<Component>& component : components) {
    if (!component) continue;
    Guarded(component.Get(), a_method.c_str(),
            [&] { a_argument.IsNone() ? component->Call(a_method) : component->Call(a_method, a_argument); });
  }
}

static void LogMissing(const SceneObject& a_root, const std::string& a_path) {
  static LogSubSystem& SubSys = LogSubSystem::Create("Animation", LogLevel::All);
  log::Final(SubSys.Warning() + a_root + " has nothing to animate at " + a_path);
}

AnimatedNumber::AnimatedNumber(SceneObject& a_root, const std::string& a_path) {
  TreePath::Field field = TreePath::FindField(a_root, a_path);
  // Returning early leaves the place without a target. The constructor of ClipPose then logs the
  // path and plays the rest of the clip.
  if (field.steps.empty()) return;
  const TypeInfo& type = field.steps.back()->Stored();
  if (!type.IsNumber() && type.Kind() != TypeKind::Bool) return;

  m_object = field.object;
  m_life = m_object->LifetimeToken();
  m_steps = std::move(field.steps);
  // This goes through SetEnabled instead of writing the field.
  if (&m_steps.front()->Declaring() == &Component::StaticType()) m_kind = Kind::Enabled;
  // Shortcut for the fields that most clips animate.
  const std::string& name = m_steps.front()->Name();
  if (!As<SceneObject>(m_object) || m_steps.size() != 2) return;
  // Turns x, y and z into 0, 1 and 2: "#Icon.at.y" has the steps "at" and "y" and gives axis 1. A
  // two-step field of a SceneObject that is neither "at" nor "turn" is taken as the scale, so
  // another such field would need its own case.
  m_axis = static_cast<uint8_t>(m_steps.back()->Name()[0] - 'x');
  m_kind = name == "at" ? Kind::At : name == "turn" ? Kind::Turn : Kind::Scale;
}

static float& Axis(Vector3& a_vector, uint8_t a_axis) {
  return a_axis == 0 ? a_vector.x : a_axis == 1 ? a_vector.y : a_vector.z;
}

void* AnimatedNumber::Inside(void* a_object) const {
  // Starts at 1, because the caller has already resolved the first step. The others lead into
  // nested values.
  for (size_t i = 1; i < m_steps.size(); ++i) a_object = m_steps[i]->Address(a_object);
  return a_object;
}

float AnimatedNumber::Get() const {
  if (!m_life) return 0;
  if (m_kind == Kind::Enabled) return static_cast<const Component*>(m_object)->Enabled() ? 1.0f : 0.0f;
  if (m_kind != Kind::Field) {
    const auto& object = static_cast<const SceneObject&>(*m_object);
    Vector3 vector = m_kind == Kind::At     ? object.LocalPosition()
                     : m_kind == Kind::Turn ? object.LocalAngles()
                                            : object.LocalScale();
    return Axis(vector, m_axis);
  }
  // The address from Inside points into this value, so it must live until the number is read.
  Value value = m_steps.front()->Get(m_object);
  const TypeInfo& type = m_steps.back()->Stored();
  if (type.Kind() == TypeKind::Bool) return *static_cast<const bool*>(Inside(value.Data())) ? 1.0f : 0.0f;
  return Value(type, Inside(value.Data())).To<float>();
}

void AnimatedNumber::Set(float a_number) const {
  if (!m_life) return;
  if (m_kind == Kind::Enabled) return static_cast<Component*>(m_object)->SetEnabled(a_number > 0.5f);
  if (m_kind != Kind::Field) {
    auto& object = static_cast<SceneObject&>(*m_object);
    // Reads the whole vector and replaces one axis, so that separate curves for x and y of the
    // same object do not overwrite each other.
    Vector3 vector = m_kind == Kind::At     ? object.LocalPosition()
                     : m_kind == Kind::Turn ? object.LocalAngles()
                                            : object.LocalScale();
    Axis(vector, m_axis) = a_number;
    m_kind == Kind::At     ? object.SetLocalPosition(vector)
    : m_kind == Kind::Turn ? object.SetLocalAngles(vector)
                           : object.SetLocalScale(vector);
    return;
  }
  const FieldInfo& field = *m_steps.front();
  const TypeInfo& type = m_steps.back()->Stored();
  auto write = [&](void* a_number_) {
    if (type.Kind() == TypeKind::Float) {
      *static_cast<float*>(a_number_) = a_number;
    } else if (type.Kind() == TypeKind::Bool) {
      *static_cast<bool*>(a_number_) = a_number > 0.5f;
    } else {
      // Other number types get the nearest whole number, so 2.6 is stored as 3.
      Value(std::round(a_number)).StoreTo(type, a_number_);
    }
  };
  // A field with an address is written in place, and its object must then be notified. Without
  // one, a copy of the whole field is changed and given back through Set.
  if (void* place = field.Address(m_object)) {
    write(Inside(place));
    field.NotifyWritten(m_object);
  } else {
    Value value = field.Get(m_object);
    write(Inside(value.Data()));
    field.Set(m_object, value);
  }
}

ClipPose::ClipPose(const Clip& a_clip, SceneObject& a_root) : m_clip(&a_clip) {
  for (const auto& [path, curve] : a_clip.curves) {
    AnimatedNumber place(a_root, path);
    // Keeps a pointer to the curve inside the clip, so a pose must not be used after the clip's
    // curves were replaced.
    place.Found() ? m_numbers.push_back({std::move(place), &curve, 0}) : LogMissing(a_root, path);
  }
  // Enabling a component may change other numbers of the pose, for example an UprightRect the size.
  std::ranges::stable_partition(m_numbers, [](const Number& a) { return a.place.EnablesComponent(); });
  for (const auto& [path, list] : a_clip.swaps) {
    TreePath::Field field = TreePath::FindField(a_root, path);
    if (field.steps.size() != 1 || !Sprite::StaticType().Fits(field.steps.front()->Type())) {
      LogMissing(a_root, path);
      continue;
    }
    m_swaps.push_back({field, field.object->LifetimeToken(), &list});
  }
}

void ClipPose::StoreStart() {
  // Needed before Apply is called with a share below 1. Otherwise the blend starts from 0.
  for (Number& number : m_numbers) number.before = number.place.Get();
}

void ClipPose::Apply(float a_time, float a_share) const {
  for (const Number& number : m_numbers) {
    const float value = number.curve->At(a_time);
    // Blends from the stored number: from 100 to 200 with a share of 0.25 gives 125. From 1 on,
    // the curve's value is used exactly.
    number.place.Set(a_share < 1 ? number.before + (value - number.before) * a_share : value);
  }
  for (const auto& [field, life, list] : m_swaps) {
    // Finds the first swap after the time, so the one before it is current. With swaps at 0 and
    // 0.1, the time 0.05 gives the first and 0.1 the second. Before the first swap the sprite is
    // left alone. This needs the sorted list from Clip::OnAfterDeserialize. Swaps ignore the share
    // and change at once, even during a fade.
    const auto next = std::ranges::upper_bound(*list, a_time, {}, &ClipSwap::time);
    if (life && next != list->begin()) field.steps.front()->Set(field.object, Value(next[-1].to));
  }
}

}  // namespace qorv
