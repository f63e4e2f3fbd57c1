#pragma once

namespace vantor {

// What the check of content knows of requirements: each record of the shipped settings document is right for its type,
// and a text whose field has the option "Requirement" names one of them or a group.
void AddRequirementsChecks();

}  // namespace vantor
