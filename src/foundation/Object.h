// The root of every class that is shared, stored under its class name, or distinguished at run time. Objects are
// reference-counted: create them with New<T>() (Ref.h) and keep them in a Ref<T>. A class declares QORV_TYPE(Class,
// Base) in its body and describes itself with QORV_DESCRIBE (foundation/types/Describe.h) in its .cpp.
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

// Facts about a class that the frame loop needs at compile time. Only components have any.
struct ClassFacts {
  uint32_t hooks = 0;
  int frameOrder = 0;
};
struct HookFinder;  // has access to the hooks of every class

class Object {
 public:
  using Self = Object;
  using Nearest = Object;

  Object() noexcept = default;
  Object(const Object&) noexcept {}
  Object& operator=(const Object&) noexcept { return *this; }
  virtual ~Object();

  // Returns the most derived class.
  virtual const TypeInfo& Type() const;
  static const TypeInfo& StaticType();

  // The text shown in logs and lists. By default the full class name.
  virtual std::string ToString() const;
  std::string ToText() const { return ToString(); }

  // For Ref only. An object that is a member or a local variable starts with one reference that is never dropped, so a
  // Ref to it does not delete it.
  void AddReference() const noexcept { m_references.fetch_add(1, std::memory_order_relaxed); }
  void DropReference() const noexcept {
    if (m_references.fetch_sub(1, std::memory_order_acq_rel) == 1) Free();
  }
  // For code that unloads unused objects.
  uint32_t RefCount() const noexcept { return m_references.load(std::memory_order_relaxed); }

  // True once a scene object, component or asset was destroyed. From then on every Ref to it reads as null.
  bool Destroyed() const noexcept { return m_destroyed.load(std::memory_order_relaxed); }
  // Must be true in a class whose objects call MarkDestroyed. For other classes Ref skips the check.
  static constexpr bool c_isEverDestroyed = false;

  // Returns an object to refer to instead of this one in order not to keep this one alive: it counts as destroyed as
  // soon as this object does. Classes whose objects live until their memory is freed return the object itself.
  virtual Ref<Object> LifetimeToken() const;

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
  mutable std::atomic<bool> m_watched{false};  // a WeakCell refers to this object
};

// Refers to an object without keeping it alive. Thread-safe.
class WeakCell {
 public:
  explicit WeakCell(const Object* a_target);
  ~WeakCell();
  WeakCell(const WeakCell&) = delete;
  WeakCell& operator=(const WeakCell&) = delete;

  // Returns the object with one more reference, which the caller must drop, or null if the object no longer exists.
  Object* Lock() const;

 private:
  friend class Object;
  const Object* m_target;
};

}  // namespace qorv

// Declares the base of a class. The assertion holds because `Nearest` still names the nearest described base at this
// point.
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

// Opens the body of a value type without a base (QORV_STRUCT) or of a class of pure virtual functions (QORV_INTERFACE).
// Members after it are public.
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

// Goes after the declaration of an enumeration, in namespace qorv. QORV_DESCRIBE_ENUM in the .cpp lists its members.
#define QORV_ENUM(Enum) \
  template <>           \
  const TypeInfo& TypeOf<Enum>();
