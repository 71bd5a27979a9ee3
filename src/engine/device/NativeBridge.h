// The way to the plug-ins that are written for the phone itself: classes found by name, methods called by name. Off the
// phone C++ objects stand in for them (NativeStandIns.h has those of the maker; tests install their own).
//
//   NativeObject login = NativeBridge::Class("com.Felderwyn.social.Login").Call<NativeObject>("Instance");
//   login.Call("Setup", NativeBridge::Listener("com.Felderwyn.social.LoginListener",
//                                              {{"Authenticated", [self](bool a_success) { self->Queue(a_success);
//                                              }}}));
//
// Arguments and answers are texts, lists of texts, bool, whole numbers, bytes (as std::string), objects and listeners.
// Usable from any thread.
#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/types/Value.h"

namespace qorv {

// No such class or method, or nothing to call it on. Errors of the plug-in itself reach the caller as they are.
struct NativeError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

using NativeArguments = std::vector<Value>;

// A handle of a plug-in's class or object; it releases itself.
class NativeObject {
 public:
  NativeObject() = default;
  NativeObject(Ref<Object> a_object) : m_object(std::move(a_object)) {}

  // False for the empty answer. A class counts as there until it is called.
  explicit operator bool() const { return m_object || !m_class.empty(); }

  // An empty answer gives an empty result.
  template <class Result = void, class... Arguments>
  Result Call(std::string_view a_method, const Arguments&... a_arguments) const {
    Value answer = CallWith(a_method, {ToValue(a_arguments)...});
    if constexpr (!std::is_void_v<Result>) return FromValue<Result>(answer);
  }
  template <class Result>
  Result Get(std::string_view a_field) const {
    return FromValue<Result>(GetField(a_field));
  }

  template <class T>
  static Value ToValue(const T& a_value) {
    if constexpr (std::same_as<T, NativeObject>) {
      return a_value ? Value(a_value.Target()) : Value();
    } else if constexpr (std::convertible_to<const T&, std::string_view>) {
      return Value(std::string(std::string_view(a_value)));
    } else {
      return Value(a_value);
    }
  }
  template <class T>
  static T FromValue(const Value& a_value) {
    if constexpr (std::same_as<T, NativeObject>) {
      return NativeObject(Ref<Object>(a_value.GetObject()));
    } else {
      return a_value.IsNone() ? T{} : a_value.To<T>();
    }
  }

 private:
  friend class NativeBridge;
  Ref<Object> Target() const;
  Value CallWith(std::string_view a_method, const NativeArguments& a_arguments) const;
  Value GetField(std::string_view a_field) const;

  std::string m_class;
  Ref<Object> m_object;
};

// A function as a method that the other side calls by name; its parameters are taken from its own signature.
class NativeMethod {
 public:
  template <class Function>
  requires(!std::same_as<std::remove_cvref_t<Function>, NativeMethod>) NativeMethod(Function&& a_function)
      : NativeMethod(std::function(std::forward<Function>(a_function)), 0) {}

  Value operator()(const NativeArguments& a_arguments) const { return m_call(a_arguments); }

 private:
  template <class Result, class... Parameters>
  NativeMethod(std::function<Result(Parameters...)> a_function, int)
      : m_call([function = std::move(a_function)](const NativeArguments& a_arguments) -> Value {
          if (a_arguments.size() != sizeof...(Parameters)) throw NativeError("Wrong number of arguments");
          return [&]<size_t... I>(std::index_sequence<I...>)->Value {
            auto call = [&] {
              return function(NativeObject::FromValue<std::remove_cvref_t<Parameters>>(a_arguments[I])...);
            };
            if constexpr (std::is_void_v<Result>) {
              call();
              return {};
            } else {
              return NativeObject::ToValue(call());
            }
          }
          (std::index_sequence_for<Parameters...>());
        }) {}

  std::function<Value(const NativeArguments&)> m_call;
};
using NativeMethods = std::vector<std::pair<std::string, NativeMethod>>;

class NativeBridge {
 public:
  // May be kept for good. An unknown class gives NativeError at the first call.
  static NativeObject Class(std::string a_name);

  // What a plug-in calls back. It does so on a thread of its own: the functions hold what they need by Ref, and leave
  // the work to the main thread.
  static NativeObject Listener(std::string a_interface, NativeMethods a_methods);

  // Puts an object in the place of a class, for good or until the next one: its described methods and fields are what
  // others reach by name. Class-wide methods ("Instance") are methods of the same object.
  static void Install(const std::string& a_class, Ref<Object> a_standIn);
  static void Install(const std::string& a_class, NativeMethods a_methods);  // fields are methods without arguments

  // To be called by every thread that is not the main one before its first call and after its last. 0: fine.
  static int AttachThread();
  static int DetachThread();
  static void SetAttachCode(int a_code);  // for tests
};

// Room for the answers of the calls made while it lives; given back on every way out.
class NativeFrame {
 public:
  explicit NativeFrame(int a_room);
  ~NativeFrame();
  NativeFrame(const NativeFrame&) = delete;
  NativeFrame& operator=(const NativeFrame&) = delete;

  static int Open();  // of this thread
};

}  // namespace qorv
