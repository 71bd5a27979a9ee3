#include "engine/device/NativeBridge.h"

#include <algorithm>
#include <atomic>
#include <map>
#include <mutex>

#include "engine/device/NativeStandIns.h"
#include "foundation/types/Describe.h"

namespace qorv {

// An object made of functions: a listener or a simple stand-in.
class NativeFunctions final : public Object {
  QORV_TYPE(NativeFunctions, Object)
 public:
  NativeFunctions() = default;
  NativeFunctions(std::string a_name, NativeMethods a_methods)
      : m_name(std::move(a_name)), m_methods(std::move(a_methods)) {}

  std::string ToString() const override { return m_name; }
  Value Call(std::string_view a_method, const NativeArguments& a_arguments) const {
    for (const auto& [name, method] : m_methods) {
      if (name == a_method) return method(a_arguments);
    }
    throw NativeError("No method " + std::string(a_method) + " in " + m_name);
  }

 private:
  std::string m_name;
  NativeMethods m_methods;
};
QORV_DESCRIBE(NativeFunctions) {}

namespace {

struct Installed {
  std::mutex mutex;
  std::map<std::string, Ref<Object>> classes = MakeNativeStandIns();
};

// Never freed: log lines pass through here until the process ends.
Installed& TheInstalled() {
  static Installed& installed = *new Installed;
  return installed;
}

std::atomic<int> s_attachCode = 0;
thread_local int s_openFrames = 0;

}  // namespace

Ref<Object> NativeObject::Target() const {
  if (m_object) return m_object;
  if (m_class.empty()) throw NativeError("The object is null");
  std::lock_guard lock(TheInstalled().mutex);
  auto found = TheInstalled().classes.find(m_class);
  if (found == TheInstalled().classes.end()) throw NativeError("No class " + m_class + " on this device");
  return found->second;
}

Value NativeObject::CallWith(std::string_view a_method, const NativeArguments& a_arguments) const {
  Ref<Object> target = Target();
  if (NativeFunctions* functions = As<NativeFunctions>(target.Get())) return functions->Call(a_method, a_arguments);
  const MethodInfo* method = target->Type().FindMethod(a_method, a_arguments);
  if (!method) {
    throw NativeError("No method " + std::string(a_method) + " with " + std::to_string(a_arguments.size()) +
                      " arguments of these types in " + target->Type().Name());
  }
  return method->Call(target.Get(), std::span(a_arguments));
}

Value NativeObject::GetField(std::string_view a_field) const {
  Ref<Object> target = Target();
  if (NativeFunctions* functions = As<NativeFunctions>(target.Get())) return functions->Call(a_field, {});
  const FieldInfo* field = target->Type().FindField(a_field);
  if (!field) throw NativeError("No field " + std::string(a_field) + " in " + target->Type().Name());
  return field->Get(target.Get());
}

NativeObject NativeBridge::Class(std::string a_name) {
  NativeObject object;
  object.m_class = std::move(a_name);
  return object;
}

NativeObject NativeBridge::Listener(std::string a_interface, NativeMethods a_methods) {
  return NativeObject(New<NativeFunctions>(std::move(a_interface), std::move(a_methods)));
}

void NativeBridge::Install(const std::string& a_class, Ref<Object> a_standIn) {
  std::lock_guard lock(TheInstalled().mutex);
  TheInstalled().classes[a_class] = std::move(a_standIn);
}

void NativeBridge::Install(const std::string& a_class, NativeMethods a_methods) {
  Install(a_class, New<NativeFunctions>(a_class, std::move(a_methods)));
}

int NativeBridge::AttachThread() {
  return s_attachCode;
}
int NativeBridge::DetachThread() {
  return 0;
}
void NativeBridge::SetAttachCode(int a_code) {
  s_attachCode = a_code;
}

NativeFrame::NativeFrame(int) {
  ++s_openFrames;
}
NativeFrame::~NativeFrame() {
  --s_openFrames;
}
int NativeFrame::Open() {
  return s_openFrames;
}

}  // namespace qorv
