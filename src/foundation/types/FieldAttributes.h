// Marks for the fields of authored content. Only PropertyFlagsAttribute has an effect at run time: it selects the
// fields that the list formats write. The others control how a content editor shows and checks a field.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/time/DateTime.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

// PF_DEFAULT is a second name for PF_SAVE: both are 1, so a comparison with one matches the other
// too, and a switch cannot have a case for each.
enum class PropertyFlags : int32_t { PF_NONE = 0, PF_SAVE = 1, PF_DEFAULT = 1 };
QORV_ENUM(PropertyFlags)

class PropertyFlagsAttribute final : public Mark {
  QORV_TYPE(PropertyFlagsAttribute, Mark)
 public:
  // A mark made without arguments means PF_SAVE; PF_NONE has to be passed explicitly.
  explicit PropertyFlagsAttribute(PropertyFlags a_flags = PropertyFlags::PF_SAVE) : m_nFlags(a_flags) {}
  PropertyFlags m_nFlags;
};

class TagFieldAttribute final : public Mark {
  QORV_TYPE(TagFieldAttribute, Mark)
 public:
  static constexpr std::string_view DEFAULT_TAG = "Untagged";

  explicit TagFieldAttribute(std::string a_noTagWarning = "", bool a_warnAsError = false)
      : NoTagWarning(std::move(a_noTagWarning)), WarnAsError(a_warnAsError) {}
  std::string NoTagWarning;
  bool WarnAsError;

  // Treats an empty tag and "Untagged" alike as no tag. The comparison is exact, so "untagged"
  // counts as a real tag and gives false.
  static bool IsNullOrDefault(std::string_view a_sTag) { return a_sTag.empty() || a_sTag == DEFAULT_TAG; }
};

class TimeAttribute final : public Mark {
  QORV_TYPE(TimeAttribute, Mark)
 public:
  explicit TimeAttribute(bool a_bInSeconds = true) : m_bInSeconds(a_bInSeconds) {}
  bool m_bInSeconds;
};

class EasingCurveFieldAttribute final : public Mark {
  QORV_TYPE(EasingCurveFieldAttribute, Mark)
};

// Groups the two texts that the list marks take as one argument. ReorderableListButtonAttribute
// takes them separately and builds the label itself, title first.
struct FieldLabel {
  std::string title;
  std::string tooltip;
};

// Not final, since ReorderableListButtonAttribute builds on it. The mark does not own the type
// that m_type points to, so that type has to outlive the mark.
class ReorderableListFieldAttribute : public Mark {
  QORV_TYPE(ReorderableListFieldAttribute, Mark)
 public:
  ReorderableListFieldAttribute() = default;
  // The four flags in a row are all bool, so the compiler does not notice if two are swapped.
  // Their order is dragging, adding, removing, indices.
  ReorderableListFieldAttribute(const TypeInfo* a_type, std::string a_propertyName, FieldLabel a_label,
                                bool a_draggable, bool a_displayAddButton, bool a_displayRemoveButton,
                                bool a_displayIndices, int32_t a_displayIndicesOffset)
      : m_type(a_type),
        m_propertyName(std::move(a_propertyName)),
        m_label(std::move(a_label)),
        m_draggable(a_draggable),
        m_displayAddButton(a_displayAddButton),
        m_displayRemoveButton(a_displayRemoveButton),
        m_displayIndices(a_displayIndices),
        m_displayIndicesOffset(a_displayIndicesOffset) {}
  const TypeInfo* m_type = nullptr;  // null: any type
  std::string m_propertyName;
  FieldLabel m_label;
  bool m_draggable = false;
  bool m_displayAddButton = false;
  bool m_displayRemoveButton = false;
  bool m_displayIndices = false;
  int32_t m_displayIndicesOffset = 1;
};

// A list whose elements can always be dragged, added and removed.
class ReorderableListButtonAttribute : public ReorderableListFieldAttribute {
  QORV_TYPE(ReorderableListButtonAttribute, ReorderableListFieldAttribute)
 public:
  ReorderableListButtonAttribute() = default;
  // Fixes dragging, adding and removing to true in the call of the base constructor. a_type comes
  // last here, not first as in the base, so it can be left out; it is then null, which stands for
  // any type.
  ReorderableListButtonAttribute(std::string a_propertyName, std::string a_title, std::string a_tooltip,
                                 bool a_displayIndices, int32_t a_displayIndicesOffset,
                                 const TypeInfo* a_type = nullptr)
      : ReorderableListFieldAttribute(a_type, std::move(a_propertyName), {std::move(a_title), std::move(a_tooltip)},
                                      true, true, true, a_displayIndices, a_displayIndicesOffset) {}
};

// Adds no settings and inherits the constructors, so it differs from its base only by its type,
// which is what tells the two marks apart.
class ReorderableListInfoPaneAttribute final : public ReorderableListButtonAttribute {
  QORV_TYPE(ReorderableListInfoPaneAttribute, ReorderableListButtonAttribute)
 public:
  using ReorderableListButtonAttribute::ReorderableListButtonAttribute;
};

// Does not derive from ReorderableListFieldAttribute, so code that looks for that mark does not
// find this one, though many settings are alike. It has a tab label and its offset in place of the
// settings for indices.
class TabListFieldAttribute final : public Mark {
  QORV_TYPE(TabListFieldAttribute, Mark)
 public:
  TabListFieldAttribute() = default;
  TabListFieldAttribute(const TypeInfo* a_type, std::string a_propertyName, FieldLabel a_label, bool a_reorderable,
                        bool a_displayAddButton, bool a_displayRemoveButton, std::string a_tabLabel,
                        int32_t a_tabLabelOffset)
      : m_type(a_type),
        m_propertyName(std::move(a_propertyName)),
        m_label(std::move(a_label)),
        m_reorderable(a_reorderable),
        m_displayAddButton(a_displayAddButton),
        m_displayRemoveButton(a_displayRemoveButton),
        m_tabLabel(std::move(a_tabLabel)),
        m_tabLabelOffset(a_tabLabelOffset) {}
  const TypeInfo* m_type = nullptr;
  std::string m_propertyName;
  FieldLabel m_label;
  bool m_reorderable = false;
  bool m_displayAddButton = false;
  bool m_displayRemoveButton = false;
  std::string m_tabLabel;
  int32_t m_tabLabelOffset = 0;
};

class DateTimeAttribute final : public Mark {
  QORV_TYPE(DateTimeAttribute, Mark)
 public:
  // Full is 0 and the default of the constructor below.
  enum class CalendarType : int32_t { Full, OmitDate, OmitTime };
  // Defined in FieldAttributes.cpp. Initializers of static variables in other files should not
  // read it, since the order of initialization across files is not fixed.
  static const DateTime UTC_EPOCH_START;

  explicit DateTimeAttribute(CalendarType a_calendar = CalendarType::Full) : Calendar(a_calendar) {}
  CalendarType Calendar;
};

class UserTagFieldAttribute final : public Mark {
  QORV_TYPE(UserTagFieldAttribute, Mark)
 public:
  explicit UserTagFieldAttribute(std::string a_tagType = "") : TagType(std::move(a_tagType)) {}
  std::string TagType;
};

class ObjectNameAttribute final : public Mark {
  QORV_TYPE(ObjectNameAttribute, Mark)
 public:
  explicit ObjectNameAttribute(std::string a_sObjectNameField = "")
      : m_sObjectNameField(std::move(a_sObjectNameField)) {}
  std::string m_sObjectNameField;
};

// Base classes for nested records. The name of the base selects the style in which a content editor shows the record.
class AutoPropertyBase : public Object {
  QORV_TYPE(AutoPropertyBase, Object)
 protected:
  // Protected here and in the derived styles, so a bare style cannot be created on its own, only a
  // record that derives from it.
  AutoPropertyBase() = default;
};
class FoldoutAutoProperty : public AutoPropertyBase {
  QORV_TYPE(FoldoutAutoProperty, AutoPropertyBase)
 protected:
  FoldoutAutoProperty() = default;
};
// Also a FoldoutAutoProperty by inheritance, so code that picks a style by testing for base
// classes has to test for this one first.
class BoxFoldoutAutoProperty : public FoldoutAutoProperty {
  QORV_TYPE(BoxFoldoutAutoProperty, FoldoutAutoProperty)
 protected:
  BoxFoldoutAutoProperty() = default;
};
class SingleLineAutoProperty : public AutoPropertyBase {
  QORV_TYPE(SingleLineAutoProperty, AutoPropertyBase)
 protected:
  SingleLineAutoProperty() = default;
};

// Both numbers start at 0, so a fresh pair looks the same as one set to key 0 and value 0.
class INTKEYVALUE final : public Object {
  QORV_TYPE(INTKEYVALUE, Object)
 public:
  INTKEYVALUE() = default;
  int32_t m_key = 0;
  int32_t m_value = 0;
};

}  // namespace qorv
