#pragma once
// Window: the students who have asked for fewer credits than they should.

void RegistrationCheckCommand();
