// The question box: a message or a price, with one or two buttons.
#pragma once

#include <functional>
#include <string>

class TishiSelectUI {
 public:
  using Answer = std::function<void()>;

  static void Show(const std::string& msg, Answer sureCallBack, Answer cancleCallBack = {},
                   const std::string& okMsg = "确定", const std::string& cancelMsg = "取消", int sortOrder = 200);
  static void ShowOK(const std::string& msg, Answer cancel = {}, const std::string& cancelMsg = "确定",
                     int sortOrder = 200);
  // From the built-in template, at once: before any bundle can be read.
  static void RsShowOK(const std::string& msg, Answer cancel = {}, const std::string& cancelMsg = "确定",
                       int sortOrder = 200);
  static void ShopShow(int costId, const std::string& price, Answer sureCallBack, Answer cancleCallBack = {},
                       const std::string& lastMsg = {}, const std::string& okMsg = "买买买",
                       const std::string& cancelMsg = "不了");
};
