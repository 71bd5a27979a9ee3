// Calls the plug-ins that are written in the phone's own language. Classes and methods are found by name. On other
// devices, C++ objects replace the plug-ins: NativeStandIns.h contains the standard ones, and tests install their own.
//
//   NativeObject login = NativeBridge::Class("com.Felderwyn.social.Login").Call<NativeObject>("Instance");
//   login.Call("Setup", NativeBridge::Listener("com.Felderwyn.social.LoginListener",
//                                              {{"Authenticated", [self](bool a_success) { self->Queue(a_success);
//                                              }}}));
//
// Arguments and results can be strings, lists of strings, bool, integers, bytes (as std::string), objects and
// listeners. Thread-safe.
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

// Thrown if the class, method or object does not exist. Exceptions of the plug-in itself are passed on unchanged.
struct NativeError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

using NativeArguments = std::vector<Value>;

// A reference to a class or an object of a plug-in.
class NativeObject {
 public:
  NativeObject() = default;
  NativeObject(Ref<Object> a_object) : m_object(std::move(a_object)) {}

  // False for a null result. Always true for a class, even if it does not exist.
  explicit operator bool() const { return m_object || !m_class.empty(); }

  // Converts a null result to a default-constructed Result.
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

// Wraps a function so that plug-ins can call it by name. The arguments are converted to the parameter types of the
// function.
class NativeMethod {
 public:
  template <class Function>
    requires(!std::same_as<std::remove_cvref_t<Function>, NativeMethod>)
  NativeMethod(Function&& a_function) : NativeMethod(std::function(std::forward<Function>(a_function)), 0) {}

  Value operator()(const NativeArguments& a_arguments) const { return m_call(a_arguments); }

 private:
  template <class Result, class... Parameters>
  NativeMethod(std::function<Result(Parameters...)> a_function, int)
      : m_call([function = std::move(a_function)](const NativeArguments& a_arguments) -> Value {
          if (a_arguments.size() != sizeof...(Parameters)) throw NativeError("Wrong number of arguments");
          return [&]<size_t... I>(std::index_sequence<I...>) -> Value {
            auto call = [&] {
              return function(NativeObject::FromValue<std::remove_cvref_t<Parameters>>(a_arguments[I])...);
            };
            if constexpr (std::is_void_v<Result>) {
              call();
              return {};
            } else {
              return NativeObject::ToValue(call());
            }
          }(std::index_sequence_for<Parameters...>());
        }) {}

  std::function<Value(const NativeArguments&)> m_call;
};
using NativeMethods = std::vector<std::pair<std::string, NativeMethod>>;

class NativeBridge {
 public:
  // The result can be stored permanently. For an unknown class, the first call throws NativeError.
  static NativeObject Class(std::string a_name);

  // Creates an object whose methods a plug-in calls back, on a thread of its own. The functions must keep the objects
  // that they use alive with Ref, and post their work to the main thread.
  static NativeObject Listener(std::string a_interface, NativeMethods a_methods);

  // Replaces a class by an object. Its described methods and fields can then be called by name, including static
  // methods such as "Instance". A second call for the same class replaces the object.
  static void Install(const std::string& a_class, Ref<Object> a_standIn);
  // Fields are given as methods without parameters.
  static void Install(const std::string& a_class, NativeMethods a_methods);

  // Every thread except the main one must call AttachThread before its first call to a plug-in and DetachThread after
  // its last. Return 0 on success.
  static int AttachThread();
  static int DetachThread();
  static void SetAttachCode(int a_code);  // sets the result of AttachThread, for tests
};

// Reserves room for the results of plug-in calls, and releases it at the end of the scope.
class NativeFrame {
 public:
  explicit NativeFrame(int a_room);
  ~NativeFrame();
  NativeFrame(const NativeFrame&) = delete;
  NativeFrame& operator=(const NativeFrame&) = delete;

  static int Open();  // the number of open frames of this thread
};

}  // namespace qorv
