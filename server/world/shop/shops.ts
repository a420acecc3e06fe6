import { residents } from '../people/people'

/** Who sells in the city's sports shop, and who answers for them. */
export const shops = [{ id: 1, name: '鸢江体育用品', staff: residents.mu.id }]
