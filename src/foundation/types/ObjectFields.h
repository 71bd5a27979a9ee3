// Copies the described fields of an object, and walks the references among them: through lists, maps, optional values
// and structures. Where they lie is worked out once for each class. Used for cloning trees and for letting go of what
// was destroyed. Main thread only.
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

  // Says what a field refers to from now on, in place of an object that it refers to, destroyed or not.
  class Follower {
   public:
    virtual Object* Follow(Object* a_object) = 0;

   protected:
    ~Follower() = default;
  };

  // Both are of this class. The copies of references go through the follower.
  void Copy(const Object& a_from, Object& a_to, Follower& a_follower) const;
  void FollowAll(Object& a_object, Follower& a_follower) const;

  // To be called when all fields are filled, by a file or by copying: runs OnAfterDeserialize of the objects that are
  // members, innermost first, and then its own.
  void TellFilled(Object& a_object) const;
  bool IsTold() const { return !m_hooks.empty(); }

 private:
  struct Stored {
    ptrdiff_t offset;
    size_t size;
    void (*assign)(void* a_to, const void* a_from);  // none: plain memory
  };
  struct Reference {
    ptrdiff_t offset;
    const TypeInfo* type;  // what it is, or what it lies in
  };
  struct Computed {
    ptrdiff_t offset;  // of the object that has it
    const FieldInfo* field;
  };

  struct Hook {
    ptrdiff_t offset;  // of the object that has it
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
