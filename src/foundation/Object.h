// Root of every class that is shared, stored under its class name, or told apart at run time. Objects count their
// references: make them with New<T>() (Ref.h) and keep them with Ref<T>. A class says QORV_TYPE(Class, Base) in its
// body and describes itself with QORV_DESCRIBE (foundation/types/Describe.h) in its .cpp.
#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <type_traits>

namespace qorv {

class Object;
class TypeInfo;
template <class T>
class Ref;
template <class T>
class TypeBuilder;

// The run-time description of any type that a field, argument or value may have.
template <class T>
const TypeInfo& TypeOf();

// What a class tells the frame loop about itself at compile time; only components have any of it.
struct ClassFacts {
  uint32_t hooks = 0;
  int frameOrder = 0;
};
struct HookFinder;  // may look at the hooks of every class

class Object {
 public:
  using Self = Object;
  using Nearest = Object;

  Object() noexcept = default;
  Object(const Object&) noexcept {}
  Object& operator=(const Object&) noexcept { return *this; }
  virtual ~Object();

  // The exact class.
  virtual const TypeInfo& Type() const;
  static const TypeInfo& StaticType();

  // The text shown in logs and lists: the full class name unless a class knows better.
  virtual std::string ToString() const;
  std::string ToText() const { return ToString(); }

  // Used by Ref only. An object that is a member or a local of its own starts with one reference that nobody
  // drops, so borrowing it through a Ref is harmless.
  void Hold() const noexcept { m_references.fetch_add(1, std::memory_order_relaxed); }
  void Drop() const noexcept {
    if (m_references.fetch_sub(1, std::memory_order_acq_rel) == 1) Free();
  }
  // For whoever unloads what nobody uses.
  uint32_t RefCount() const noexcept { return m_references.load(std::memory_order_relaxed); }

  // True from the moment a scene object, component or asset was destroyed: every Ref to it then reads as none.
  bool Destroyed() const noexcept { return m_destroyed.load(std::memory_order_relaxed); }
  // A class whose objects call MarkDestroyed says true here, or references to it would not notice.
  static constexpr bool c_isEverDestroyed = false;

  // Stands for this object with those who must not keep it alive past its end. What has no end before its memory is
  // freed stands for itself.
  virtual Ref<Object> Life() const;

  template <class T>
  static ClassFacts Facts() {
    return {};
  }

 protected:
  void MarkDestroyed() noexcept { m_destroyed.store(true, std::memory_order_relaxed); }

 private:
  friend class WeakCell;
  void Free() const noexcept;

  mutable std::atomic<uint32_t> m_references{1};
  std::atomic<bool> m_destroyed{false};
  mutable std::atomic<bool> m_watched{false};  // a WeakCell points here
};

// Lets code remember an object without keeping it alive. Safe from any thread.
class WeakCell {
 public:
  explicit WeakCell(const Object* a_target);
  ~WeakCell();
  WeakCell(const WeakCell&) = delete;
  WeakCell& operator=(const WeakCell&) = delete;

  // The object with one more reference, for the caller to drop; or none when it is gone.
  Object* Lock() const;

 private:
  friend class Object;
  const Object* m_target;
};

}  // namespace qorv

// Inside a class: says its base, which must be the next described class above it. `Nearest` is still that one's here.
#define QORV_SUPER(Class, ...)                                                                                         \
  using Super = __VA_ARGS__;                                                                                           \
  static_assert(std::is_same_v<typename Class::Nearest, Super>, "QORV_TYPE names another class than the direct base"); \
  using Nearest = Class;

#define QORV_TYPE_MEMBERS(Class, ...)             \
 public:                                          \
  using Self = Class;                             \
  QORV_SUPER(Class, __VA_ARGS__)                  \
  static const ::qorv::TypeInfo& StaticType();    \
  const ::qorv::TypeInfo& Type() const override { \
    return StaticType();                          \
  }                                               \
                                                  \
 private:                                         \
  friend struct ::qorv::HookFinder;               \
  template <class>                                \
  friend class ::qorv::TypeBuilder;               \
  static void DescribeType(::qorv::TypeBuilder<Class>& type);

// Opens the body of a class derived from Object; members after it are private until said otherwise.
#define QORV_TYPE(Class, ...) QORV_TYPE_MEMBERS(Class, __VA_ARGS__)

// The same for a value type without a base (a structure) and for an interface (only pure virtual functions).
#define QORV_STRUCT(Class)                                    \
 public:                                                      \
  using Self = Class;                                         \
  static const ::qorv::TypeInfo& StaticType();                \
                                                              \
 private:                                                     \
  template <class>                                            \
  friend class ::qorv::TypeBuilder;                           \
  static void DescribeType(::qorv::TypeBuilder<Class>& type); \
                                                              \
 public:
#define QORV_INTERFACE(Class) QORV_STRUCT(Class)

// After an enumeration, in namespace qorv; QORV_DESCRIBE_ENUM in the .cpp lists its members.
#define QORV_ENUM(Enum) \
  template <>           \
  const TypeInfo& TypeOf<Enum>();
