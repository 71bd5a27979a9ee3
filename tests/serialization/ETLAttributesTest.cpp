/*
 * Checks that table and column names for an export can be found through the type registry alone.
 * CrystalRows supplies rows as plain Objects, the run-time type of a row leads to its description,
 * and the attributes there hold the names.
 */
#include "serialization/ETLAttributes.h"

#include <gtest/gtest.h>

#include "foundation/types/Describe.h"

namespace qorv {
namespace {

class CrystalRow : public Object {
  QORV_TYPE(CrystalRow, Object)
 public:
  int GenerateID() const { return 7; }
  int m_slot = 0;
};

class CrystalRows : public Object, public IETLGenerator {
  QORV_TYPE(CrystalRows, Object)
 public:
  std::vector<Ref<Object>> GetETLObjects() override { return {New<CrystalRow>()}; }
};

}  // namespace

QORV_DESCRIBE(CrystalRow) {
  type.With(New<ETLObjectAttribute>("crystal_attribute"));
  // Without an argument the attribute's name stays empty, which differs from an empty text.
  type.Add("Slot", &Self::m_slot).With(New<ETLDataAttribute>());
  // A column can also come from a method, whose result is then the value.
  type.Method("GenerateID", &Self::GenerateID).With(New<ETLDataAttribute>("template_id"));
}
QORV_DESCRIBE(CrystalRows) {
  // Has to be stated here as well as in the class, because Implements() asks the registry.
  type.Implements<IETLGenerator>();
}

namespace {

// Does what the export tool does: finds the objects through their manager, then the table and its columns.
TEST(ETLAttributes, FindsTablesAndColumnsThroughRegistry) {
  Ref<CrystalRows> rows = New<CrystalRows>();
  ASSERT_TRUE(rows->Type().Implements(TypeOf<IETLGenerator>()));
  const Ref<Object> row = rows->GetETLObjects().at(0);
  const TypeInfo& type = row->Type();
  EXPECT_EQ(type.FindMark<ETLObjectAttribute>()->Name, "crystal_attribute");
  EXPECT_EQ(type.FindField("Slot")->FindMark<ETLDataAttribute>()->Name, std::nullopt);
  EXPECT_EQ(type.FindMethod("GenerateID")->FindMark<ETLDataAttribute>()->Name, "template_id");
}

}  // namespace
}  // namespace qorv
