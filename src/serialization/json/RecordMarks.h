// Marks for the description of a class that change how QSJsonReader::ReadRecord reads it from the player's data:
//
//   type.Add("GuildSafe", &Self::m_guildSafe).InJson().With(New<MayBeNone>());
//   type.Add("MaxTownWalls", &Self::MaxTownWalls).InJson().With(New<NotInRecord>());
//   type.Add("m_resources", &Self::m_resources).InJson().With(ReadBy<Self>(&ReadResources));
//   type.With(MadeBy(&StorageItem::Read));  // the data determines the derived class
#pragma once

#include "foundation/types/TypeInfo.h"

namespace qorv {

class QSJsonReader;

// On a field that refers to one or several records: JSON null becomes a null reference. Without this mark it becomes an
// empty record.
class MayBeNone : public Mark {
  QORV_TYPE(MayBeNone, Mark)
};

// On a field: ReadRecord ignores it. On a JsonAfterRead method: ReadRecord does not call it.
class NotInRecord : public Mark {
  QORV_TYPE(NotInRecord, Mark)
};

// On a field: reads it with a custom function (see ReadBy).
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

// On a class: creates its records with a custom function (see MadeBy), by default with the constructor that takes a
// QSJsonReader. If the function returns null, there is no record.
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
