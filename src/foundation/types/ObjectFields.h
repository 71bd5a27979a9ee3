// Copies the described fields of an object, and visits or replaces the references in them, including those in lists,
// maps, optional values and structures. The positions of the fields are computed once per class. Used to clone trees
// and to drop references to destroyed objects. Main thread only.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "foundation/Object.h"

namespace qorv {

class FieldInfo;
class MethodInfo;

class ObjectFields {
 public:
  static const ObjectFields& Of(const TypeInfo& a_class);
  static const ObjectFields& Of(const Object& a_object) { return Of(a_object.Type()); }

  // Called for each reference that is not null, also for those to destroyed objects, but not for a Value that holds a
  // destroyed object, which is emptied. Returns the object to refer to instead.
  class Follower {
   public:
    virtual Object* Follow(Object* a_object) = 0;

   protected:
    ~Follower() = default;
  };

  // Both objects must be of this class. References in a_to are replaced by the follower's results.
  void Copy(const Object& a_from, Object& a_to, Follower& a_follower) const;
  void FollowAll(Object& a_object, Follower& a_follower) const;

  // Call this once all fields have been read or copied. Calls OnAfterDeserialize of the member objects, innermost
  // first, and then of the object itself.
  void CallAfterDeserialize(Object& a_object) const;
  bool HasHooks() const { return !m_hooks.empty(); }

 private:
  struct Stored {
    ptrdiff_t offset;
    size_t size;
    void (*assign)(void* a_to, const void* a_from);  // null: copied with memcpy
  };
  struct Reference {
    ptrdiff_t offset;
    const TypeInfo* type;  // the type of the field that is, or contains, the reference
  };
  struct Computed {
    ptrdiff_t offset;  // offset of the object that has the field
    const FieldInfo* field;
  };

  struct Hook {
    ptrdiff_t offset;  // offset of the object that has the method
    const MethodInfo* method;
  };

  explicit ObjectFields(const TypeInfo& a_class);
  void AddAll(const TypeInfo& a_class, ptrdiff_t a_offset);

  std::vector<Stored> m_stored;
  std::vector<Reference> m_references;
  std::vector<Computed> m_computed;
  std::vector<Hook> m_hooks;
};

}  // namespace qorv
