#include "core/Reply.h"

// So that patch scripts can ask the server.
static const RegisterStruct<Reply> replies;
static const RegisterStruct<OnReply> callbacks;

void OnReply::operator()(const Reply& reply) const {
  if (call && !owner.Over()) call(reply);
}
