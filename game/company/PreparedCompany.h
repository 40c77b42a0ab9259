#pragma once
// A company that has chosen its region and has its first office there, so that there is work for it.

namespace company {

// Leaves a company alone that has an office already.
void PrepareCompany();

} // namespace company
