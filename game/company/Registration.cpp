#include "game/foundation/Registration.h"
#include "game/company/PreparedCompany.h"

namespace company {

extern const foundation::Registration registration = {
    .beforeFirstScene = {STEP(PrepareCompany)},
};

} // namespace company
