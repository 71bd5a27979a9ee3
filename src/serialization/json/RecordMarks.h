// What a class says in its description about how it stands in the player's record, where the kinds of its fields do not
// tell it (`QSJsonReader::ReadRecord`):
//
//   type.Add("GuildSafe", &Self::m_guildSafe).InJson().With(New<MayBeNone>());
//   type.Add("MaxTownWalls", &Self::MaxTownWalls).InJson().With(New<NotInRecord>());
//   type.Add("m_resources", &Self::m_resources).InJson().With(ReadBy<Self>(&ReadResources));
//   type.With(MadeBy(&StorageItem::Read));  // the record tells which class it is
#pragma once

#include "foundation/types/TypeInfo.h"

namespace qorv {

class QSJsonReader;

// On a field that refers to a record, or to several: null is none. Elsewhere it is an empty record.
class MayBeNone : public Mark {
  QORV_TYPE(MayBeNone, Mark)
};

// On a field: what the player's record says of it does not count. On a method with `JsonAfterRead`: it stays away then.
class NotInRecord : public Mark {
  QORV_TYPE(NotInRecord, Mark)
};

// Reads a field in a way of its own.
class RecordForm : public Mark {
  QORV_TYPE(RecordForm, Mark)
 public:
  virtual void Read(void* a_record, QSJsonReader& a_reader) const = 0;
};

template <class T>
Ref<Mark> ReadBy(void (*a_read)(T&, QSJsonReader&)) {
  struct Form : RecordForm {
    explicit Form(void (*a_read)(T&, QSJsonReader&)) : read(a_read) {}
    void Read(void* a_record, QSJsonReader& a_reader) const override { read(*static_cast<T*>(a_record), a_reader); }
    void (*const read)(T&, QSJsonReader&);
  };
  return New<Form>(a_read);
}

// On a class: makes its records; by their own constructor if nothing else is said. None: there is no record.
class RecordMaker : public Mark {
  QORV_TYPE(RecordMaker, Mark)
 public:
  virtual Ref<Object> Make(QSJsonReader& a_reader) const = 0;
};

template <class T>
Ref<Mark> MadeBy(Ref<T> (*a_make)(QSJsonReader&) = [](QSJsonReader& a_reader) { return New<T>(a_reader); }) {
  struct Maker : RecordMaker {
    explicit Maker(Ref<T> (*a_make)(QSJsonReader&)) : make(a_make) {}
    Ref<Object> Make(QSJsonReader& a_reader) const override { return make(a_reader); }
    Ref<T> (*const make)(QSJsonReader&);
  };
  return New<Maker>(a_make);
}

}  // namespace qorv
