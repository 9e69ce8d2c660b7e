/*
 * Wraps a reply handler: a failed reply ends here, a good one shows the text and is passed on.
 */
#include "ui/Says.h"

#include "core/LiveForEver.h"
#include "ui/Msg.h"

OnReply Says(std::string text, OnReply then) {
  return {*LiveForEver::Instance, [text = std::move(text), then = std::move(then)](const Reply& reply) {
            if (!reply) return;
            Msg::ShowMsgSucc(text);
            then(reply);
          }};
}
