#include "engine/frame/Messages.h"

#include "engine/scene/Scenes.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Value.h"

namespace qorv {

void Messages::Send(std::string_view a_objectName, std::string_view a_method, const std::string& a_text) {
  bool wasCalled = false;
  if (SceneObject* object = Scenes::Find(a_objectName)) {
    const std::vector<Ref<Component>> components = object->Components();
    for (const Ref<Component>& component : components) {
      if (!component) continue;
      Guarded(component.Peek(), "a method called by name", [&] { wasCalled |= component->Call(a_method, a_text); });
    }
  }
  if (wasCalled) return;
  static LogSubSystem& SubSys = LogSubSystem::Create("Engine", LogLevel::All);
  log::Final(SubSys.Warning() + "No component handles the message " + a_objectName + "." + a_method);
}

}  // namespace qorv
