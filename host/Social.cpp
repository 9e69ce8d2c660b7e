// Friends and chat.
#include "host/Link.h"
#include "host/Subject.h"

namespace host {

// Whoever asks gets an empty list and a success.
static const Answer friends(53, 4, [](Game&, Link& link, const Json&) {
  link.Reply(Json::Of({{"succ", 1}, {"list", Json::List({})}}));
});

// Chat takes the requests of command 23 without a narrower answer; operation 11 goes to gestures.
static const Answer chat(23, [](Game&, Link& link, const Json&) { link.Done(); }),
    gestures(23, 11, [](Game&, Link&, const Json&) {}),  // nobody waits
    places(65, [](Game&, Link&, const Json&) {}), guideSteps(8, [](Game&, Link&, const Json&) {});

}  // namespace host
