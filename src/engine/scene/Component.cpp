/*
 * Passes a component's requests on: its name to the owner, changes of the enabled flag to
 * SceneTree, and routines to Routines. Methods called by name are looked up in the type
 * description, and a routine they return goes through the same Start.
 */
#include "engine/scene/Component.h"

#include "engine/routines/Routines.h"
#include "engine/scene/SceneTree.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Component) {
  type.Namespace("Engine");
  type.Add("enabled", &Self::m_enabled);
}

Component::Component() = default;

Component::~Component() {
  if (Destroyed() && m_owner) m_owner->DropReference();  // the counterpart of AddReference in SceneTree::Release
}

const std::string& Component::Name() const {
  return m_owner ? m_owner->Name() : m_name;
}
// With an owner, this renames the whole object, and so changes what Name returns for its other
// components too.
void Component::SetName(std::string a_name) {
  m_owner ? m_owner->SetName(std::move(a_name)) : EngineObject::SetName(std::move(a_name));
}
std::string Component::ToString() const {
  return Name() + "." + Type().Name() + "[" + std::to_string(Id()) + "]";
}

bool Component::Is(const TypeInfo& a_class) const {
  return Type().Is(a_class);
}

void Component::SetEnabled(bool a_enabled) {
  if (m_enabled == a_enabled || Destroyed()) return;
  m_enabled = a_enabled;
  SceneTree::Update(*this);
}

RoutineHandle Component::Start(Routine a_routine) {
  return Routines::Start(*this, std::move(a_routine));
}
void Component::StopAll() {
  Routines::StopAll(*this);
}

static bool CallMethod(Component& a_component, std::string_view a_method, std::span<const Value> a_arguments) {
  const MethodInfo* method = a_component.Type().FindMethod(a_method, a_arguments);
  if (!method) return false;
  const Value result = method->Call(&a_component, a_arguments);
  // True only means that a method was found and called. If the object is hidden, Start destroys
  // the routine before its first step, and the caller still gets true.
  if (Routine routine = TakeRoutine(result)) a_component.Start(std::move(routine));
  return true;
}

bool Component::Call(std::string_view a_method) {
  return CallMethod(*this, a_method, {});
}
bool Component::Call(std::string_view a_method, const Value& a_argument) {
  return CallMethod(*this, a_method, {&a_argument, 1});
}

}  // namespace qorv
