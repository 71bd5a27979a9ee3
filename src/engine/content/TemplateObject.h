// Templates are authored units, buildings, screens and settings that are identified by a number in the whole program. A
// data asset is a template if it derives from TemplateObject. A scene object is one if it has the component TemplateID.
#pragma once

#include "engine/content/Asset.h"
#include "engine/scene/Component.h"
#include "foundation/ids/tid.h"

namespace qorv {

class ITemplate {
  QORV_INTERFACE(ITemplate)
  virtual ~ITemplate() = default;

  virtual const std::string& name() const = 0;
  virtual int32_t TID() const = 0;
  virtual uint32_t UTID() const = 0;
  virtual bool IsNull() const = 0;
  virtual std::string ToString() const = 0;  // the id as text
  virtual std::string GetTIDWithPrefix() const = 0;
  virtual void Clear() = 0;
  virtual void Generate() = 0;
};

// The common implementation of TemplateObject and TemplateID.
template <class Base>
class TemplateOf : public Base, public ITemplate {
 public:
  const std::string& name() const override { return Base::Name(); }
  int32_t TID() const override { return m_tid.TID(); }
  uint32_t UTID() const override { return m_tid.UTID(); }
  bool IsNull() const override { return m_tid.IsNull(); }
  std::string ToString() const override { return m_tid.ToString(); }
  std::string GetTIDWithPrefix() const override { return m_tid.GetTIDWithPrefix(); }
  void Clear() override { m_tid.Clear(); }
  void Generate() override { m_tid.Generate(); }

  // These functions also accept null and destroyed templates.
  static bool IsNull(const TemplateOf* a_template) { return IdOf(a_template) == 0; }
  static int32_t IdOf(const TemplateOf* a_template) {
    return a_template && !a_template->Destroyed() ? a_template->TID() : 0;
  }

 protected:
  TemplateOf() = default;
  tid m_tid;
};

class TemplateObject : public TemplateOf<DataAsset> {
  QORV_TYPE(TemplateObject, DataAsset)
 public:
  TemplateObject() = default;
};

class TemplateID final : public TemplateOf<Component> {
  QORV_TYPE(TemplateID, Component)
 public:
  TemplateID() = default;
};

}  // namespace qorv
