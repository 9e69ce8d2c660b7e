/*
 * Checks a room's name and password before they are sent. Accept reports the first failure alone,
 * so a missing password is mentioned once the name is fine; length counts code points, not bytes.
 */
#include "lobby/RoomName.h"

#include "core/Debuger.h"
#include "engine/base/text.h"
#include "ui/Msg.h"

bool RoomName::Fits(const std::string& name) { return ToCodepoints(name).size() <= Longest; }

bool RoomName::Accept(const std::string& name, bool locked, const std::string& password) {
  Debuger::Log("len:{}", ToCodepoints(name).size());
  if (name.empty())
    Msg::ShowMsgErr("房间名字不能为空！！");
  else if (!Fits(name))
    TellTooLong();
  else if (locked && password.empty())
    Msg::ShowMsgErr("未输入密码！");
  else
    return true;
  return false;
}

void RoomName::TellTooLong() {
  Msg::ShowMsgColor("房间命名最大不可超过10个汉字，请从新输入",
                    {{"房间命名最大不可超过", 1}, {"10", 6}, {"个汉字，请从新输入", 1}});
}
