/*
 * Compares the export marks in the program's type registry with a fixed list of table names and
 * columns. Column names are gathered by reflection from marked fields and methods, sorted, and
 * compared in that order. Types that were compared are crossed off, so whatever is left at the end
 * is reported as having no table.
 */
#include <gtest/gtest.h>

#include "foundation/types/Types.h"
#include "serialization/ETLAttributes.h"

namespace qorv {
namespace {

std::vector<std::string> ColumnsOf(const TypeInfo& a_type) {
  std::vector<std::string> columns;
  const auto add = [&](const auto& a_member) {
    const auto* mark = a_member.template FindMark<ETLDataAttribute>();
    // A mark without its own name exports the column under the member's name.
    if (mark) columns.push_back(mark->Name.value_or(a_member.Name()));
  };
  for (const FieldInfo& field : a_type.Fields()) add(field);
  for (const MethodInfo& method : a_type.Methods()) add(method);
  // Sorts by character code, so capitals come before lower case, as in "Slot", "template_id". The
  // lists below must be written in this order.
  std::ranges::sort(columns);
  return columns;
}

// Analytics reports use these tables.
TEST(ExportedContent, ExportsTablesWithExpectedColumns) {
  struct Table {
    const char* type;
    const char* name;
    std::vector<std::string> columns;
  };
  const Table tables[] = {
      {"Currency", "resource_default_amount", {"currency_type", "default_amount"}},
      {"ItemType", "purchase_type", {"item_type", "purchase_type"}},
      {"POIInfo", "poi_info", {"DisplayNameKey", "FileName", "RegionID"}},
      {"BuildingAppearanceTemplate",
       "buildingappearancetemplate",
       {"DisplayNameKey", "m_buildingTemplateID", "m_templateID"}},
      {"BuildingTemplate", "buildingtemplate", {"DebugName", "DisplayNameKey", "TemplateID"}},
      {"CrystalAttributeData",
       "crystal_attribute",
       {"PrimaryModifierName", "Rarity", "SetIndex", "Slot", "template_id"}},
      {"SafeTemplate", "safetemplate", {"DisplayNameKey", "Rarity", "TemplateID"}},
      {"TokenResourceETLObject", "token_resource", {"display_name", "resource_id", "resource_name", "template_id"}},
      {"UnitTemplate", "unittemplate", {"DebugName", "DisplayNameKey", "Faction", "Rarity", "UnitTemplateID"}},
  };
  std::map<std::string, const Table*> wanted;
  for (const Table& table : tables) wanted[table.type] = &table;
  for (const TypeInfo* type : Types::All()) {
    const auto* mark = type->FindMark<ETLObjectAttribute>();
    const auto found = wanted.find(type->Name());
    // A marked type that isn't listed is skipped. A listed type that has lost its mark is skipped
    // too, but stays in wanted and fails below.
    if (!mark || found == wanted.end()) continue;
    EXPECT_EQ(mark->Name, found->second->name);
    EXPECT_EQ(ColumnsOf(*type), found->second->columns) << type->Name();
    wanted.erase(found);
  }
  for (const auto& [name, table] : wanted) ADD_FAILURE() << name << " has no table";
}

}  // namespace
}  // namespace qorv
