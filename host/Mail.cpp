// Letters with gifts.
#include "host/Link.h"
#include "host/Subject.h"

namespace host {

static const Answer mail(17, [](Game&, Link& link, const Json&) {
  link.Done();
  link.Push(18, Json::Of({{"mail", Json::List({})}}));
});

}  // namespace host
