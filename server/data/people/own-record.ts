import { levelOf } from '../training/medals'
import type { Person } from './people'

/** The user's own record, as the app keeps it while they are signed in. */
export const ownRecord = (person: Person) => {
  const { id, token, mobile, email, username, nickname, avatar, gender, birthday, bio, province, city, area, street } =
    person
  const region = [province, city, area].filter(Boolean).join('-')
  return {
    id,
    user_id: id,
    level: levelOf(id),
    token,
    mobile,
    email,
    username,
    nickname,
    avatar,
    gender,
    birthday,
    bio,
    region,
    province,
    city,
    area,
    street,
  }
}
