#include "fight/skills/BaseSkill.h"

#include <map>

#include "engine/base/log.h"

static std::map<std::string_view, BaseSkill::Maker>& Makers() {
  static std::map<std::string_view, BaseSkill::Maker> makers;
  return makers;
}

void BaseSkill::Register(std::string_view className, Maker maker) { Makers()[className] = maker; }

std::shared_ptr<BaseSkill> BaseSkill::Make(const char* className, const Skill& row) {
  const auto found = Makers().find(className);
  if (found != Makers().end()) return found->second(row);
  Pending(className);
  return std::make_shared<BaseSkill>(row);
}
